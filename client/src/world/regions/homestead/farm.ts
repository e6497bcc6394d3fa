/** The farm's unlocked sites: fields, pens, and places for stations. */
import { type BufferGeometry, Matrix4, MeshStandardMaterial } from "three";
import { TAU } from "../../../base/numbers";
import { ISLAND_STATIONS } from "../../../data/index";
import { PLOTS_PER_SITE } from "../../../island/rules/farm-numbers";
import { plotPos } from "../../../island/rules/field";
import { ISLAND, ilhaSites } from "../../../island/rules/layout";
import { ilhaLotes } from "../../../island/rules/record";
import type { IslandRecord, IslandSite } from "../../../island/types";
import { flagsOf } from "../../../render/flags";
import { assemble, setDown } from "../../../render/geometry/assembly";
import { placement } from "../../../render/geometry/mesh-batcher";
import { cylinder, sphere } from "../../../render/geometry/round-shapes";
import { boxGeometry } from "../../../render/geometry/shapes";
import { flameBillboard } from "../../../render/materials/flame";
import { glowForm } from "../../../render/materials/glow-form";
import type { AreaBuildContext } from "../../areas/types";
import { fireLight } from "../../fire-light";
import { STATION_MODELS, STATION_REACH, type StationBuildApi, type StationModel } from "../../stations/station-models";
import type { Interactable, PenArea, WorldPoint } from "../../types";
import { rockGeometry } from "../../vegetation/rocks";
import { layPuddles } from "../puddles";
import type { Site } from "../site";
import { type CropSlot, makeCropField, type TroughSlot } from "./crops";
import { strewnStraw } from "./straw";

const { PI } = Math;

/** Station models wear few materials here: each one more is one more draw call for the whole island. */
const FOLDED: { readonly [key: string]: string | undefined } = {
  ...{ brick: "stone", darkstone: "stone", bark: "darkwood", leather: "darkwood" },
  ...{ runeGold: "ember", runePurple: "ember", glassWarm: "ember" },
  ...{ clothTan: "thatch", clothBlue: "thatch", clothRed: "thatch" },
};

/** Straw and tilled earth. */
export function farmMaterials({ M, T, quality }: AreaBuildContext): { [key: string]: MeshStandardMaterial } {
  const thatch = M.bark.clone();
  thatch.name = "ilha_palha";
  thatch.map = null; // straw is pale: only the relief of the bark is its own
  thatch.color.set(0xa98a48);
  thatch.roughness = 1;
  const soil = new MeshStandardMaterial({
    ...{ name: "ilha_terra_arada", map: T.dirt.map, color: 0x9a7a5e, roughness: 1 },
    ...(quality !== "baixo" && { normalMap: T.dirt.normalMap }),
  });
  const glowGreen = glowForm(
    new MeshStandardMaterial({ name: "ilha_caldo", color: 0x0a2a08, emissive: 0x5dff5a, emissiveIntensity: 2.5 }),
  );
  for (const material of [soil, glowGreen]) flagsOf(material).noShadow = true;
  return { thatch, soil, glowGreen };
}

/** The hand mill: the one station that stands only here. */
const MILL_MODEL: StationModel = {
  r: 0.9,
  build(frame, _x, _y, _z, { add }) {
    add(frame, cylinder(0.62, 0.7, 0.62, 10), "darkwood", 0, 0.31, 0);
    add(frame, cylinder(0.56, 0.56, 0.16, 14), "stone", 0, 0.7, 0);
    add(frame, cylinder(0.54, 0.54, 0.16, 14), "stone", 0, 0.87, 0, 0, 0.4);
    add(frame, cylinder(0.08, 0.08, 0.12, 8), "darkwood", 0, 0.97, 0);
    add(frame, cylinder(0.035, 0.035, 0.5, 6), "darkwood", 0.42, 1.1, 0);
    add(frame, sphere(0.34, 10, 8), "clothTan", 0.95, 0.3, 0.55, 0, 0, 0, [1, 0.85, 0.9]);
    add(frame, boxGeometry(1.2, 0.08, 0.6), "wood", -0.95, 0.5, 0.2);
  },
};

const barrel = assemble((parts) => {
  parts.put(cylinder(0.36, 0.33, 0.9, 10), "darkwood", 0, 0.45, 0);
  for (const y of [0.18, 0.72]) parts.put(cylinder(0.385, 0.385, 0.06, 10), "iron", 0, y, 0);
});
const bale = assemble((parts) => {
  parts.put(boxGeometry(1.05, 0.5, 0.62, 0.8), "thatch", 0, 0.25, 0);
  for (const x of [-0.28, 0.28]) parts.put(boxGeometry(0.04, 0.53, 0.65), "darkwood", x, 0.25, 0);
});
const shed = assemble((parts) => {
  for (const x of [-1.1, 1.1])
    for (const z of [-0.75, 0.75]) parts.put(boxGeometry(0.12, 1.9, 0.12), "darkwood", x, 0.9, z);
  parts.put(boxGeometry(2.3, 0.08, 1.6), "wood", 0, 0.5, 0);
  parts.put(boxGeometry(2.3, 0.9, 0.06), "wood", 0, 0.98, -0.78);
  for (const x of [-1.12, 1.12]) parts.put(boxGeometry(0.06, 0.9, 1.6), "wood", x, 0.98, 0);
  parts.put(boxGeometry(2.7, 0.12, 2.1), "thatch", 0, 1.78, 0, 0, 1, 1, 1, 0.2);
  parts.put(boxGeometry(0.5, 0.05, 1.3), "wood", 0, 0.25, 1.3, 0, 1, 1, 1, 0.42);
  for (const x of [-0.7, 0, 0.7]) parts.put(boxGeometry(0.6, 0.3, 0.5), "thatch", x, 0.68, -0.35);
});
const leafOf = (hand: number) =>
  assemble((parts) => {
    for (const y of [0.3, 0.65, 1]) parts.put(boxGeometry(1.5, 0.08, 0.06), "wood", 0.75 * hand, y, 0);
    for (const x of [0.05, 1.45]) parts.put(boxGeometry(0.08, 0.85, 0.07), "wood", x * hand, 0.65, 0);
    parts.put(boxGeometry(1.6, 0.07, 0.05), "wood", 0.75 * hand, 0.65, 0.01, 0, 1, 1, 1, 0, 0.45 * hand);
  });
const GATE = { left: leafOf(1), right: leafOf(-1) };

/** Builds the farm of an island's level. `record` may be missing: then nothing is erected. */
export function buildIlhaFarm(region: Site, level: number, record: IslandRecord | null): void {
  const { world, grp, M } = region;
  const { batcher, rng, drawn } = region;
  const free = (kind: Parameters<typeof ilhaSites>[0]) => ilhaSites(kind, level).filter(({ livre }) => livre);
  const offer = (x: number, z: number, r: number, rest: Omit<Interactable, "x" | "z" | "r">): void => {
    // Labels follow what grows: they are read when they are shown.
    world.interactables.push(
      Object.defineProperties(
        { x: ISLAND.x + x, z: ISLAND.z + z, r } as Interactable,
        Object.getOwnPropertyDescriptors(rest),
      ),
    );
  };
  const ground = (x: number, z: number): WorldPoint => region.at({ x, z });
  const thing = (shape: typeof barrel, x: number, z: number, yaw: number, r: number, up = 0): void => {
    const at = ground(x, z);
    setDown(batcher, shape, { ...at, y: at.y + up }, yaw);
    world.grid.add(at.x, at.z, r, "prop");
  };

  /** A fence of posts and rails; each rail runs from post to post, however the ground lies. */
  const putFence = (site: IslandSite, legs: readonly Leg[], high: number): void => {
    const post = cylinder(0.07, 0.09, high, 5);
    const rails = high > 1 ? [0.5, 1] : [0.32, 0.68];
    for (const [x0, z0, x1, z1] of legs) {
      const long = Math.hypot(x1 - x0, z1 - z0);
      const spans = Math.max(1, Math.round(long / 2.8));
      const at = (t: number): WorldPoint => ground(site.x + x0 + (x1 - x0) * t, site.z + z0 + (z1 - z0) * t);
      const rail = boxGeometry(0.07, 0.07, long / spans + 0.15, 1);
      for (let k = 0; k <= spans; k++) {
        const here = at(k / spans);
        batcher.put(post, "darkwood", here.x, here.y + 0.46 * high, here.z, 6 * rng());
        world.grid.add(here.x, here.z, 0.3, "wall");
        if (k === spans) break;
        const [next, middle] = [at((k + 1) / spans), at((k + 0.5) / spans)];
        const links = Math.ceil(long / spans / 0.6);
        for (let i = 1; i < links; i++) {
          const link = at((k + i / links) / spans);
          world.grid.add(link.x, link.z, 0.3, "wall");
        }
        const tilt = Math.atan2(here.y - next.y, long / spans);
        const yaw = Math.atan2(x1 - x0, z1 - z0);
        for (const up of rails)
          batcher.put(
            rail,
            "wood",
            middle.x,
            (here.y + next.y) / 2 + up,
            middle.z,
            yaw,
            1,
            1,
            1,
            tilt + (rng() - 0.5) * 0.03,
          );
      }
    }
  };

  // ---- fields
  const slots: CropSlot[] = [];
  const bed = boxGeometry(2.3, 0.3, 2.3, 1.2);
  const ridge = cylinder(0.3, 0.3, 2.1, 8)
    .rotateZ(PI / 2)
    .scale(1, 0.55, 1);
  const edge = boxGeometry(2.4, 0.18, 0.08);
  for (const site of free("plant")) {
    const a = site.lado / 2 + 0.4;
    putFence(site, enclosure(a, 1), 0.9);
    for (let i = 0; i < PLOTS_PER_SITE; i++) {
      const plot = plotPos(site, i);
      const { x, z } = ground(plot.x, plot.z);
      const corners = [-1.1, 0, 1.1].flatMap((dx) => [-1.1, 0, 1.1].map((dz) => drawn(x + dx, z + dz)));
      const top = Math.max(...corners) + 0.05;
      batcher.put(bed, "soil", x, top - 0.15, z);
      for (const side of [-1, 1]) {
        batcher.put(ridge, "soil", x, top, z + 0.5 * side);
        batcher.put(edge, "darkwood", x, top - 0.03, z + 1.18 * side);
      }
      slots.push({ k: site.k, i, x, y: top + 0.1, z, r: TAU * rng() });
      const cova = { k: site.k, i };
      offer(plot.x, plot.z, 1.45, {
        ...{ ilha: "cova", cova },
        get label() {
          return world.game?.ilhaCovaLabel(cova) ?? "Cova";
        },
        act: (game) => game.ilhaCovaAct(cova),
      });
    }
    thing(barrel, site.x + 2.2, site.z + a + 0.8, 6 * rng(), 0.4);
  }

  // ---- pens
  const pens: { [site: string]: PenArea } = {};
  const troughs: TroughSlot[] = [];
  for (const site of free("curral")) {
    const pen = buildPen(region, site, { putFence, thing, offer });
    const { x, z } = pen.cocho;
    troughs.push({ k: site.k, x, y: drawn(x, z) + 0.4, z });
    pens[site.k] = pen;
  }
  world.ilhaPens = pens;
  world.ilhaPlant = makeCropField(grp, M, slots, troughs);

  // ---- stations
  const est = record ? ilhaLotes(record).est : {};
  const erected: { k: string; id: string }[] = [];
  for (const site of free("est")) {
    const id = est[site.k];
    if (id && (id === "mo" || STATION_MODELS[id])) erected.push({ k: site.k, id });
    buildStationSite(region, site, id, { thing, offer });
  }
  world.ilhaEstacoes = erected;
}

type Leg = readonly [x0: number, z0: number, x1: number, z1: number];

/** A square fence about a site's middle: half a side, and half the way in on its front. */
const enclosure = (a: number, gap: number): Leg[] => [
  [-a, -a, a, -a],
  [a, -a, a, a],
  [a, a, gap, a],
  [-gap, a, -a, a],
  [-a, a, -a, -a],
];

type Tools = {
  putFence(site: IslandSite, legs: readonly Leg[], high: number): void;
  thing(shape: typeof barrel, x: number, z: number, yaw: number, r: number, up?: number): void;
  offer(x: number, z: number, r: number, rest: Omit<Interactable, "x" | "z" | "r">): void;
};

function buildPen(region: Site, site: IslandSite, { putFence, thing, offer }: Tools): PenArea {
  const { world, batcher, rng } = region;
  const { k, x, z } = site;
  const a = site.lado / 2;
  const ground = (dx: number, dz: number): WorldPoint => region.at({ x: x + dx, z: z + dz });
  putFence(site, enclosure(a, 1.6), 1.3);
  // Both leaves stand open, toward the way.
  setDown(batcher, GATE.left, ground(-1.6, a), -PI / 2 + 0.25);
  setDown(batcher, GATE.right, ground(1.6, a), PI / 2 - 0.25);

  const trough = ground(a - 1.7, -a + 0.9);
  batcher.put(boxGeometry(2.4, 0.42, 0.72), "darkwood", trough.x, trough.y + 0.38, trough.z);
  for (const side of [-1, 1]) {
    const leg = region.at({ x: trough.x - ISLAND.x + side, z: trough.z });
    const high = trough.y + 0.3 - leg.y + 0.2;
    batcher.put(boxGeometry(0.12, high, 0.8), "darkwood", leg.x, leg.y - 0.1 + high / 2, leg.z);
    world.grid.add(trough.x + 0.6 * side, trough.z, 0.55, "wall");
  }
  thing(barrel, x + a - 0.55, z - a + 2.3, 6 * rng(), 0.4);
  const hut = ground(-a + 1.7, -a + 1.5);
  setDown(batcher, shed, hut);
  world.grid.add(hut.x, hut.z, 1.25, "wall");
  thing(bale, x - a - 0.9, z + 0.5, 0.2, 0.55);
  thing(bale, x - a - 0.9, z + 1.8, 0.25, 0.55);
  setDown(batcher, bale, { ...ground(-a - 0.9, 1.15), y: ground(-a - 0.9, 1.15).y + 0.5 }, 0.23);
  const litter = Array.from({ length: 6 }, () => {
    const r = 0.6 + 0.8 * rng();
    return { x: x + (rng() - 0.5) * (site.lado - 3), z: z + 0.8 * (rng() - 0.2) * (site.lado - 4), r };
  });
  layPuddles(region, litter, { name: "ilha_palhada", color: 0x6b5a34, roughness: 1, opacity: 0.55 });
  const inWorld = litter.map((spot) => ({ ...spot, x: ISLAND.x + spot.x, z: ISLAND.z + spot.z }));
  batcher.put(strewnStraw(inWorld, region.drawn), "thatch", 0, 0, 0);

  const open = (game: { ui: { openPanel(mode: "curral", arg: string): void } }): void => game.ui.openPanel("curral", k);
  offer(x, z + a + 0.9, 2.3, {
    ...{ ilha: "curral", k },
    get label() {
      return world.game?.ilhaCurralLabel(k) ?? "Curral";
    },
    act: open,
  });
  offer(trough.x - ISLAND.x, trough.z + 1.3, 1.6, { ilha: "cocho", k, label: "Cocho: pôr ração", act: open });
  const [cx, cz] = [ISLAND.x + x, ISLAND.z + z];
  return {
    ...{ x0: cx - a + 0.9, x1: cx + a - 0.9, z0: cz - a + 2.6, z1: cz + a - 0.9, cx, cz },
    cocho: { x: trough.x, z: trough.z },
  };
}

function buildStationSite(
  region: Site,
  site: IslandSite,
  id: string | undefined,
  { thing, offer }: Omit<Tools, "putFence">,
): void {
  const { world, batcher, rng } = region;
  const { k, x, z } = site;
  const v = site.lado / 2;
  // The southern row looks north, to the path.
  const yaw = z > 5 ? PI : 0;
  const back = yaw ? 1 : -1;
  const ground = (dx: number, dz: number): WorldPoint => region.at({ x: x + dx, z: z + dz });
  const corner = rockGeometry(3, 0);
  for (const dx of [-2.5, 2.5])
    for (const dz of [-2.5, 2.5]) {
      const at = ground(dx, dz);
      batcher.put(corner, "stone", at.x, at.y + 0.08, at.z, dx + dz, 0.32, 0.18, 0.32);
    }
  const [sx, sz] = [v - 0.4, -back * (v - 0.4)];
  const open = (game: { ui: { openPanel(mode: "lote", arg: string): void } }): void => game.ui.openPanel("lote", k);
  const model = id === "mo" ? MILL_MODEL : STATION_MODELS[id ?? ""];
  if (!id || !model) {
    const stake = cylinder(0.07, 0.09, 0.9, 5);
    for (const dx of [-v, v])
      for (const dz of [-v, v]) {
        const at = ground(dx, dz);
        batcher.put(stake, "darkwood", at.x, at.y + 0.38, at.z, 6 * rng(), 1, 1, 1, (rng() - 0.5) * 0.08);
      }
    const boards = ground(sx, sz);
    for (let i = 0; i < 3; i++)
      batcher.put(boxGeometry(1.8, 0.08, 0.26), "wood", boards.x, boards.y + 0.06 + 0.09 * i, boards.z, 0.05 * i);
    offer(x, z, 3.2, { ilha: "lote", k, label: "Lote de estação: erguer", act: open });
    return;
  }

  const at = ground(0, 0);
  batcher.put(boxGeometry(4.2, 0.12, 4.2), "stone", at.x, at.y + 0.02, at.z);
  for (const side of [-2.15, 2.15]) {
    batcher.put(boxGeometry(4.5, 0.18, 0.18), "darkwood", at.x, at.y + 0.05, at.z + side);
    batcher.put(boxGeometry(0.18, 0.18, 4.5), "darkwood", at.x + side, at.y + 0.05, at.z);
  }
  thing(barrel, x - v + 0.7, z + back * (v - 0.8), 6 * rng(), 0.4);
  const crate = ground(-v + 1.6, back * (v - 0.6));
  batcher.put(boxGeometry(0.7, 0.55, 0.6), "wood", crate.x, crate.y + 0.28, crate.z, 0.3);
  world.grid.add(crate.x, crate.z, 0.4, "prop");
  if (["forja", "fogueira", "mo"].includes(id)) {
    const log = cylinder(0.14, 0.15, 1.1, 6);
    const pile = ground(v - 0.6, back * (v - 0.8));
    for (let i = 0; i < 5; i++)
      batcher.put(
        log,
        "darkwood",
        pile.x,
        pile.y + (i < 3 ? 0.14 : 0.4),
        pile.z + 0.28 * (i < 3 ? i - 1 : i - 3.5),
        0,
        1,
        1,
        1,
        0,
        PI / 2,
      );
  }
  const frame = new Matrix4().makeRotationY(yaw).setPosition(at.x, at.y + 0.08, at.z);
  model.build(frame, at.x, at.y + 0.08, at.z, stationApi(region));
  world.stations.push({ id, x: at.x, z: at.z, r: model.r + STATION_REACH, ilha: k });
  world.grid.add(at.x, at.z, model.r, "station");
  const sign = ground(sx, sz);
  batcher.put(cylinder(0.06, 0.07, 1.3, 5), "darkwood", sign.x, sign.y + 0.6, sign.z);
  batcher.put(boxGeometry(0.6, 0.38, 0.06), "wood", sign.x, sign.y + 1.2, sign.z, yaw);
  world.grid.add(sign.x, sign.z, 0.2, "post");
  const name = ISLAND_STATIONS[id]?.name;
  offer(x + sx, z + sz, 1.15, { ilha: "lote", k, label: `Lote: ${name} (desmontar)`, act: open });
}

const _local = new Matrix4();
const _place = new Matrix4();

function stationApi({ world, grp, batcher, rng, quality }: Site): StationBuildApi {
  return {
    rng,
    add(frame, shape: BufferGeometry, key, x, y, z, rotX = 0, rotY = 0, rotZ = 0, scale = [1, 1, 1]) {
      placement(_local, x, y, z, rotY, scale[0], scale[1], scale[2], rotX, rotZ);
      batcher.add(shape, FOLDED[key] ?? key, _place.multiplyMatrices(frame, _local));
    },
    addFire(x, y, z, scale, { color, int } = {}) {
      const flame = flameBillboard(scale, color, int);
      flame.position.set(x, y, z);
      grp.add(flame);
      world.fires.push({ x, y: y + 0.4 * scale, z, flame, big: scale > 1.2 });
    },
    addPool() {},
    addLight(x, y, z, color, intensity, distance) {
      if (quality !== "baixo") fireLight(world, { x, y, z }, color, intensity, distance);
    },
  };
}
