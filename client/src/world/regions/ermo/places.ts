/** The places of those who did not leave the Ermo in time. */
import type { MeshStandardMaterial } from "three";
import { groundDist } from "../../../base/distance";
import { TAU } from "../../../base/numbers";
import { assemble, besideIt, setDown } from "../../../render/geometry/assembly";
import { cylinder, sphere } from "../../../render/geometry/round-shapes";
import { boxGeometry } from "../../../render/geometry/shapes";
import { placeClone } from "../../areas/kits";
import { wearTwins } from "../../areas/twins";
import { raidersChest } from "../../camp-pieces";
import { fireLight, groundGlow } from "../../fire-light";
import { placeTileCentred } from "../../frost";
import type { PostSite } from "../../post-pieces";
import { ERMO, ERMO_PLACES, SEPULCRO_FACING } from "../../terrain/regions/ermo";
import type { GroundPoint } from "../../types";
import { rockGeometry } from "../../vegetation/rocks";
import { crystalGeometry } from "../ice/crystals";
import type { Site } from "../site";
import { layBones } from "./nature";

const { camp, chapel, throne, vein, lake, sep } = ERMO_PLACES;
const { PI } = Math;

export const kitOf = ({ kits }: Site, name: "ice" | "crypt", piece: string) =>
  kits[name]?.[piece] ? kits[name] : null;

/** Courses of stone that people heaped without mortar, with gaps where it fell. Local metres. */
export function ermoStoneWall(
  region: Site,
  batcher: PostSite["batcher"],
  from: GroundPoint,
  to: GroundPoint,
  height: number,
  keep = 1,
): void {
  const { rng } = region;
  const length = groundDist(to, from);
  const yaw = Math.atan2(to.x - from.x, to.z - from.z);
  const count = Math.max(1, Math.round(length / 1.6));
  for (let u = 0; u < count; u++) {
    if (rng() > keep) continue;
    const t = (u + 0.5) / count;
    const at = region.at({ x: from.x + t * (to.x - from.x), z: from.z + t * (to.z - from.z) });
    const high = Math.max(0.5, height * (0.35 + 0.65 * rng()));
    const block = boxGeometry(0.9, high, length / count + 0.05, 2);
    const lean = [(rng() - 0.5) * 0.05, (rng() - 0.5) * 0.05] as const;
    batcher.put(block, u % 3 ? "pedra" : "pedraEsc", at.x, at.y + high / 2 - 0.25, at.z, yaw, 1, 1, 1, ...lean);
    batcher.put(
      boxGeometry(0.8, 0.1, length / count - 0.1, 2),
      "snow",
      at.x,
      at.y + high - 0.22,
      at.z,
      yaw,
      1,
      1,
      1,
      ...lean,
    );
    if (rng() >= 0.3) continue;
    const fallen = region.at({ x: at.x - ERMO.cx + 2.4 * (rng() - 0.5), z: at.z + 2.4 * (rng() - 0.5) });
    batcher.put(boxGeometry(0.6, 0.4, 0.7, 1), "pedraEsc", fallen.x, fallen.y + 0.1, fallen.z, 3 * rng());
  }
}

const tentOf = (cloth: string, fallen: boolean) =>
  assemble((parts) => {
    for (const side of [-1, 1]) {
      const tilt = side * (fallen ? 1.3 : 0.9);
      parts.put(boxGeometry(2.1, 0.05, 3.4, 1.2), cloth, 0.78 * side, fallen ? 0.42 : 0.88, 0, 0, 1, 1, 1, 0, -tilt);
      if (!fallen) parts.put(cylinder(0.04, 0.04, 1.8, 6), "darkwood", 0, 0.9, 1.7 * side);
      parts.put(boxGeometry(0.9, 0.22, 3.3), "snow", 1.3 * side, 0.08, 0.1 * side, 0, 1, 1, 1, 0, -0.25 * side);
    }
    parts.put(boxGeometry(0.08, 0.08, 3.6, 1), "darkwood", 0, fallen ? 0.7 : 1.78, 0, 0, 1, 1, 1, fallen ? 0.2 : 0);
  });

export function buildHuntersCamp(region: Site): void {
  const site = region.post(camp, "", region.sight());
  const { batcher, world, heightAt, x, y, z } = site;
  for (let k = 0; k < 3; k++) {
    const a = 0.9 + 2.0933 * k;
    const [px, pz] = [x + 6.5 * Math.cos(a), z + 6.5 * Math.sin(a)];
    setDown(batcher, tentOf(k === 1 ? "hide" : "clothTan", k === 2), { x: px, y: heightAt(px, pz), z: pz }, PI / 2 - a);
    world.grid.add(px, pz, 1.8, "wall");
  }
  for (let k = 0; k < 7; k++) {
    const a = (k / 7) * TAU;
    batcher.put(rockGeometry(3, 1), "darkstone", x + 0.6 * Math.cos(a), y + 0.1, z + 0.6 * Math.sin(a), k, 0.2);
  }
  const log = cylinder(0.07, 0.09, 1.1, 6);
  for (let k = 0; k < 4; k++) batcher.put(log, "darkwood", x, y + 0.15, z, 0.8 * k, 1, 1, 1, PI / 2 - 0.2);
  world.grid.add(x, z, 0.7, "station");
  for (const [dx, dz, s] of [
    [3.2, -2.2, 1],
    [4, -1, 0.8],
    [-3, 3.4, 0.9],
  ] as const) {
    const [px, pz] = [x + dx, z + dz];
    const ground = heightAt(px, pz);
    batcher.put(boxGeometry(0.9 * s, 0.8 * s, 0.9 * s), "wood", px, ground + 0.4 * s, pz, dx);
    batcher.put(boxGeometry(0.92 * s, 0.08, 0.92 * s), "snow", px, ground + 0.83 * s, pz, dx);
    world.grid.add(px, pz, 0.6, "wall");
  }
  layBones(region, [
    [x + 1, z + 3, 0.4, 0.8],
    [x + 4, z - 3, 2.2, 0.9],
  ]);
  raidersChest(site, -3.6, -3, 0.4, "ermo");
}

const sarcophagus = assemble((parts) => {
  parts.put(boxGeometry(1.3, 0.7, 2.4, 1.5), "pedraEsc", 0, 0.35, 0);
  parts.put(boxGeometry(1.5, 0.2, 2.6, 1.5), "pedra", 0.18, 0.8, 0.1, 0.12);
  parts.put(boxGeometry(0.5, 0.16, 1.7, 1), "pedra", 0.18, 0.95, 0.1, 0.12);
  parts.put(sphere(0.2, 8, 6), "pedra", 0.08, 1, -0.85);
  parts.put(boxGeometry(0.9, 0.1, 0.9), "snow", 0.4, 0.93, 0.75, 0.3);
});
const column = assemble((parts) => {
  parts.put(cylinder(0.45, 0.52, 3.1, 10), "pedra", 0, 1.5, 0);
  parts.put(boxGeometry(1.2, 0.35, 1.2), "pedraEsc", 0, 0.15, 0);
  parts.put(rockGeometry(4, 1), "snow", 0, 3.05, 0, 0, 0.46, 0.2, 0.46);
});

/** A copy of a crypt piece in the colour of frozen stone, or a shape of our own. */
function cryptPiece(
  region: Site,
  batcher: PostSite["batcher"],
  name: "pilar" | "sarcofago",
  at: GroundPoint,
  sink: number,
  scale = 0.9,
): void {
  const { x, y, z } = region.at(at);
  const model = kitOf(region, "crypt", "parede_reta")?.[name];
  if (model) region.copies.push(placeTileCentred(model, x, y - sink, z, 0, scale));
  else setDown(batcher, name === "pilar" ? column : sarcophagus, { x, y: y - 0.1, z }, 0, scale);
}

export function buildChapel(region: Site): void {
  const batcher = region.sight();
  const { world, rng } = region;
  const { x, z } = chapel;
  const corner = (sx: number, sz: number): GroundPoint => ({ x: x + sx, z: z + sz });
  const walls = [
    [corner(-8, -6), corner(8, -6), 4.2],
    [corner(-8, -6), corner(-8, 6), 3.4],
    [corner(8, -6), corner(8, 6), 2.6],
    [corner(-8, 6), corner(-2, 6), 2.2],
    [corner(2, 6), corner(8, 6), 1.8],
  ] as const;
  for (const [from, to, height] of walls) {
    ermoStoneWall(region, batcher, from, to, height, 0.8);
    const length = groundDist(to, from);
    for (let d = 0.5; d < length; d += 1.6) {
      const at = region.at({ x: from.x + (d / length) * (to.x - from.x), z: from.z + (d / length) * (to.z - from.z) });
      world.grid.add(at.x, at.z, 0.8, "wall");
    }
  }
  for (let k = 0; k < 6; k++) {
    const a = PI + (k * PI) / 5;
    const at = region.at({ x: x + 5 * Math.cos(a), z: z - 7 + 3.5 * Math.sin(a) });
    batcher.put(boxGeometry(1, 2 + 2.2 * rng(), 0.9), "pedra", at.x, at.y + 1, at.z, -a);
    world.grid.add(at.x, at.z, 0.7, "wall");
  }
  for (const sx of [-8, 8])
    for (const sz of [-6, 6]) {
      cryptPiece(region, batcher, "pilar", corner(sx, sz), 0.4);
      world.grid.add(ERMO.cx + x + sx, z + sz, 0.9, "wall");
    }
  cryptPiece(region, batcher, "sarcofago", corner(0, -3.5), 0.1, 1);
  world.grid.add(ERMO.cx + x, z - 3.5, 1.3, "wall");
  layBones(
    region,
    [0, 1, 2, 3].map((k) => [ERMO.cx + x - 5 + 3.2 * k, z + (k % 2 ? 2 : -1), k, 0.9]),
  );
  const slab = boxGeometry(0.7, 1, 0.18);
  const cap = sphere(1, 10, 6).scale(0.4, 0.09, 0.15).translate(0, 0.5, 0);
  for (let k = 0; k < 12; k++) {
    const [a, far] = [6.28 * rng(), 17 + 6 * rng()];
    const at = region.at({ x: x + far * Math.cos(a), z: z + far * Math.sin(a) });
    const [high, yaw, lean, roll] = [1.1 + 0.5 * rng(), 6 * rng(), (rng() - 0.5) * 0.3, (rng() - 0.5) * 0.3];
    batcher.put(slab, "pedra", at.x, at.y + 0.45, at.z, yaw, 1, high, 1, lean, roll);
    batcher.put(cap, "snow", at.x, at.y + 0.45, at.z, yaw, 1, high, 1, lean, roll);
    world.grid.add(at.x, at.z, 0.4, "wall");
  }
}

const spikes = assemble((parts) => {
  for (let k = 0; k < 6; k++) {
    const [a, high] = [2.2 * k, k ? 1.2 + 0.25 * k : 4];
    const far = k ? 0.75 : 0;
    const lean = k ? 0.12 : 0;
    const [dx, dz] = [Math.cos(a), Math.sin(a)];
    parts.put(
      cylinder(0.02, k ? 0.3 : 0.55, high, 6),
      "frozen",
      far * dx,
      0.46 * high,
      far * dz,
      0,
      1,
      1,
      1,
      lean * dz,
      -lean * dx,
    );
  }
});

/** Teeth of ice. */
function stalagmites(region: Site, batcher: PostSite["batcher"], at: GroundPoint, scale: number, reach: number): void {
  const { x, y, z } = region.at(at);
  setDown(batcher, spikes, { x, y: y - 0.2, z }, 6.28 * region.rng(), scale);
  region.world.grid.add(x, z, reach, "rock");
}

/** Where the Arauto da Geada sits: eight watchers in a ring, and a seat of black stone that looks west. */
export function buildThrone(region: Site): void {
  const batcher = region.sight();
  const { world, rng } = region;
  for (let k = 0; k < 8; k++) {
    const a = 0.2 + 0.785 * k;
    if (Math.cos(a) < -0.85) continue;
    const at = { x: throne.x + 13 * Math.cos(a), z: throne.z + 13 * Math.sin(a) };
    if (k % 2) stalagmites(region, batcher, at, 1 + 0.4 * rng(), 1.1);
    else {
      cryptPiece(region, batcher, "pilar", at, 0.3, 1.1);
      world.grid.add(ERMO.cx + at.x, at.z, 0.9, "wall");
    }
  }
  const { x, y, z } = region.at(throne);
  batcher.put(boxGeometry(3.2, 0.5, 2.4), "pedraEsc", x + 6, y + 0.25, z);
  batcher.put(boxGeometry(2.4, 0.9, 1.6), "pedraEsc", x + 6.2, y + 0.9, z);
  batcher.put(boxGeometry(0.5, 3.2, 2.2), "pedraEsc", x + 7.2, y + 1.8, z);
  for (const side of [-1, 1]) {
    batcher.put(boxGeometry(1.7, 0.5, 0.35), "pedra", x + 6.2, y + 1.55, z + 0.85 * side);
    for (let k = 0; k < 3; k++)
      batcher.put(
        cylinder(0.01, 0.16, 1.5 - 0.3 * k, 6),
        "frozen",
        x + 7.2,
        y + 3.9 - 0.25 * k,
        z + 0.45 * (k + 0.3) * side,
        0,
        1,
        1,
        1,
        0.14 * k * side,
      );
  }
  world.grid.add(x + 6.6, z, 1.4, "wall");
  layBones(
    region,
    Array.from({ length: 6 }, () => {
      const [a, far] = [6.28 * rng(), 2 + 6 * rng()];
      return [x + far * Math.cos(a), z + far * Math.sin(a), 6.28 * rng(), 0.9] as const;
    }),
  );
}

const blackRock = assemble((parts) => {
  parts.put(rockGeometry(5, 2), "snow rock", 0, 0.7, 0, 0, 2, 1.7, 1.7);
  parts.put(rockGeometry(8, 2), "snow rock", 1.1, 0.3, 0.7, 1, 1.1, 0.9, 1);
  parts.put(rockGeometry(5, 2), "snow", 0, 1.75, 0, 0, 1.7, 0.5, 1.45);
});

/** A great rock under snow. */
function rock(
  region: Site,
  batcher: PostSite["batcher"],
  at: GroundPoint,
  sink: number,
  scale: number,
  name = "rocha_neve_a",
): void {
  const { x, y, z } = region.at(at);
  const turn = 6.28 * region.rng();
  const model = kitOf(region, "ice", "rocha_neve_a")?.[name];
  if (model) region.copies.push(placeClone(model, x, y - sink, z, turn, scale));
  else setDown(batcher, blackRock, { x, y: y - sink, z }, turn, scale);
}

export function buildRift(region: Site): void {
  const batcher = region.sight();
  for (let k = 0; k < 6; k++) {
    if (k === 1) continue; // the way in
    const a = 0.4 + 1.047 * k;
    const at = { x: vein.x + 11 * Math.cos(a), z: vein.z + 11 * Math.sin(a) };
    rock(region, batcher, at, 0.3, 0.7 + 0.3 * region.rng());
    region.world.grid.add(ERMO.cx + at.x, at.z, 1.8, "rock");
  }
}

export function buildLakeShore(region: Site): void {
  const batcher = region.sight();
  for (let k = 0; k < 5; k++) {
    const a = -PI / 2 + 0.35 * (k - 2);
    const at = { x: lake.x + 28 * Math.cos(a), z: lake.z + 28 * Math.sin(a) };
    stalagmites(region, batcher, at, 0.8 + 0.5 * region.rng(), 1);
  }
}

// ---------------------------------------------------------------- the way down

const HEADING = Math.atan2(SEPULCRO_FACING.x, SEPULCRO_FACING.z);
const beacon = crystalGeometry(7, 11);

/** Crystals that one sees from afar: they shine by themselves. */
function signalLight(own: MeshStandardMaterial): MeshStandardMaterial {
  if (!own.name.includes("cristal")) return own;
  const bright = own.clone();
  bright.name = "beacon crystals";
  bright.emissive.set(0x3a8aff);
  bright.emissiveIntensity = 6;
  return bright;
}

/** A black stair between two blue crystals. */
export function buildSepulcroDoor(region: Site): void {
  const batcher = region.sight();
  const { world, drawn } = region;
  /** `ahead` metres before the door and `aside` of it. */
  const spot = (ahead: number, aside: number): GroundPoint => besideIt(sep.x, sep.z, HEADING, aside, ahead);
  for (const [ahead, aside, scale, name] of [
    [-3.5, -4.8, 1, "rocha_neve_a"],
    [-3.5, 4.8, 1.05, "rocha_neve_a"],
    [-6.5, 0, 1.3, "rocha_neve_a"],
    [-5.5, -3.5, 0.9, "monte_neve"],
    [-5.5, 3.5, 0.9, "monte_neve"],
  ] as const)
    rock(region, batcher, spot(ahead, aside), 0.6, scale, name);

  const { y } = region.at(sep);
  const put = (
    shape: Parameters<typeof batcher.put>[0],
    material: string,
    ahead: number,
    aside: number,
    up: number,
  ): void => {
    const { x, z } = region.at(spot(ahead, aside));
    batcher.put(shape, material, x, y + up, z, HEADING);
  };
  for (const side of [-1, 1]) {
    put(boxGeometry(1.1, 4, 1.1), "pedraEsc", -0.8, 2.1 * side, 1.8);
    put(boxGeometry(0.8, 3.2, 3.4), "pedraEsc", -2.6, 2.4 * side, 1.4);
  }
  put(boxGeometry(5.6, 0.9, 1.4), "pedra", -0.8, 0, 4.2);
  put(boxGeometry(5.2, 0.14, 1.1), "snow", -0.8, 0, 4.7);
  put(boxGeometry(3.4, 0.06, 4.2, 1), "dark", -2.2, 0, 0.05);
  put(boxGeometry(3.4, 3.6, 0.1, 1), "dark", -3.6, 0, 1.8);
  for (let k = 0; k < 3; k++) put(boxGeometry(3, 0.14, 0.6), "pedra", -0.5 - 0.7 * k, 0, 0.12 - 0.04 * k);
  const wall = (ahead: number, aside: number, r: number): void => {
    const { x, z } = region.at(spot(ahead, aside));
    world.grid.add(x, z, r, "wall");
  };
  for (const side of [-2.3, 2.3]) wall(-0.8, side, 0.8);
  wall(-3.8, 0, 2.2);

  const model = kitOf(region, "ice", "cristais_gelo")?.["cristais_gelo"];
  const twins: Parameters<typeof wearTwins>[2] = new Map();
  for (const side of [-3.4, 3.4]) {
    const at = region.at(spot(0.6, side));
    const turn = 6.28 * region.rng();
    if (model) {
      const crystals = placeClone(model, at.x, at.y - 0.2, at.z, turn, 0.95);
      wearTwins([crystals], signalLight, twins);
      region.copies.push(crystals);
    } else batcher.put(beacon, "beacon", at.x, at.y - 0.2, at.z, turn, 1.25);
    world.grid.add(at.x, at.z, 0.7, "rock");
    fireLight(world, { ...at, y: at.y + 1.6 }, 0x7ab8ff, 4, 10);
    batcher.put(groundGlow(at.x, at.z, 5, drawn), "cold pool", 0, 0, 0);
  }
  const door = region.at(spot(1.2, 0));
  world.interactables.push({
    ...{ x: door.x, z: door.z, r: 3.2, gate: "sepulcro", label: "Descer ao Sepulcro de Geada" },
    act: (game) => game.ui.openPanel("masmorra", "sepulcro"),
  });
}
