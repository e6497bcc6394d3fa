/*
 * Builds a stone arch on the z axis, flanked by two banners on poles and a signboard, and makes it
 * a way to Varga. Visible parts gather in one batcher and reach the group only at `flush`, so they
 * must be put before it; colliders and the interactable go straight to `world`.
 */
import { varga } from "../../../data/lands/varga";
import { CityBatcher } from "../../../render/city/city-batcher";
import { cylinder } from "../../../render/geometry/round-shapes";
import { boxGeometry } from "../../../render/geometry/shapes";
import type { AreaBuildContext } from "../../areas/types";
import { gateStone, gateway, stoneArch } from "../../gates";
import { VARGA_GATE, VARGA_TEXTS } from "../../terrain/regions/varga";

/** The gate to the steppe. It stands in Cinzaterra's southern rim. */
export function buildVargaGate({ world, grp, M, quality }: AreaBuildContext): void {
  const { x, z } = VARGA_GATE;
  gateStone(M);
  const stones = new CityBatcher({ lod: false }).zone("portao_varga");
  stoneArch(stones, { x, y: world.heightAt(x, z), z }, "z", "gatestone");
  // Circles of radius 0.9 set 3.1 to either side leave 2 * (3.1 - 0.9) = 4.4 free to walk through.
  for (const side of [-3.1, 3.1]) world.grid.add(x + side, z, 0.9, "wall");

  for (const side of [-5.2, 5.2]) {
    const [px, pz] = [x + side, z - 1.2];
    // Each pole takes its own ground height, so both stand properly on a slope.
    const foot = world.heightAt(px, pz);
    stones.put(cylinder(0.08, 0.1, 6, 7), "darkwood", px, foot + 3, pz);
    stones.put(boxGeometry(1.1, 0.07, 0.07), "darkwood", px, foot + 5.72, pz + 0.1);
    stones.put(boxGeometry(0.9, 2.2, 0.03, 1), "clothRed", px, foot + 4.6, pz + 0.12);
    world.grid.add(px, pz, 0.25, "post");
  }

  const [sx, sz] = [x - 6.4, z - 2];
  const foot = world.heightAt(sx, sz);
  stones.put(boxGeometry(0.6, 1.6, 0.25), "darkstone", sx, foot + 0.7, sz);
  stones.put(boxGeometry(0.9, 0.5, 0.08, 1), "wood", sx, foot + 1.3, sz + 0.17);
  world.grid.add(sx, sz, 0.4, "wall");
  stones.flush(grp, M, { shadows: quality !== "baixo", name: "cinzaterra" });

  world.interactables.push(
    gateway("varga", { x, z: z - 1.5, r: 3.6 }, `Estepe de Varga (T${varga.tier})`, VARGA_TEXTS.gate),
  );
}
