import type { Object3D } from "three";
import { drawn, nowSeconds, sleep } from "../../base/clock";
import { feature, lasting } from "../../base/feature";
import { clamp } from "../../base/numbers";
import { FAILURE } from "../../base/text-colors";
import { respawnDelay } from "../../combat/rules/creature-rules";
import type { Creature } from "../../combat/types";
import { ISLAND_TEXTS, posKey } from "../../island/rules/layout";
import { preuploadTextures } from "../../render/precompile";
import type { AreaManager, MountedArea } from "../../world/areas/types";
import { AREA_DEFS, areaKeyAt, areaName, BASE_AREA, VALE_DEF, zoneArea } from "../../world/rules/areas";
import { canStand, FOOTING_REACH, standingRoom } from "../../world/rules/standing-room";
import { REGIONS } from "../../world/terrain/frames";
import type { ResourceNode, SpawnZone } from "../../world/types";
import type { Game } from "../game";
import { destination } from "../rules/destinations";
import type { CrossingBanner, LastCrossing } from "../types";

/** Radius that must be free where somebody was saved, and what he gets who has to move, if it is near; metres. */
const FOOTING = 0.35;
const ROOM = 0.9;

/** Least time behind the crossing's overlay, in milliseconds. */
const CROSSING_MIN_MS = 1000;

/** Whether an area is there to be entered at once: it stands already, or takes no time to build. */
const stands = (areas: AreaManager, area: string): boolean =>
  areas.isMounted(area) || (!!areas.instant && areas.mountSync(area));

/** The game's side of a world that is built where the player is, and taken down behind him. */
export const areaOps = feature({
  /** The crossing under way, and the last one. */
  crossing: lasting(() => null as Promise<boolean> | null),
  lastCross: lasting(() => null as LastCrossing | null),

  areaInit(): void {
    this.world.areas?.on((event, id, area) => {
      if (event === "mount") this.onAreaMount(id, area);
      else this.onAreaUnmount(id, area);
    });
    this.findFooting();
  },

  /** Whoever was saved where a house or a tree stands now, in deep water or in rock, steps out of it. */
  findFooting(room = FOOTING): void {
    const { grid } = this.world;
    if (!grid || canStand(grid, this.pos, room)) return;
    const free =
      standingRoom(grid, this.pos, { girth: Math.max(room, ROOM), reach: 6 }) ??
      standingRoom(grid, this.pos, { reach: FOOTING_REACH });
    if (free) this.placePlayer(free.x, free.z);
  },

  zoneLive(zone: SpawnZone): boolean {
    return this.world.areas?.isMounted(zoneArea(zone)) ?? true;
  },

  /** Keeps exactly the player's area standing. True while he is between two areas: nothing else happens then. */
  areaTick(): boolean {
    const { areas } = this.world;
    if (this.crossing) return true;
    if (!areas) return false;
    const here = areaKeyAt(this.pos.x);
    if (!stands(areas, here)) {
      this.crossTo(here).then((arrived) => {
        // Nobody can stay where no ground can be built.
        if (!arrived && areaKeyAt(this.pos.x) === here && !areas.isMounted(here)) {
          const gate = destination(BASE_AREA);
          this.travelPlace(gate.x, gate.z);
        }
      });
      return true;
    }
    const { mounted } = areas;
    if (mounted.size > (mounted.has(here) ? 1 : 0)) areas.keepOnly(here);
    return false;
  },

  /** Builds an area behind the overlay. One crossing at a time: everybody shares it. */
  crossTo(area: string, arrive: (() => void) | null = null, banner: CrossingBanner | null = null): Promise<boolean> {
    if (this.crossing) return this.crossing;
    const started = performance.now();
    const title = banner?.title ?? areaName(area);
    const sub = banner?.sub ?? AREA_DEFS[area]?.sub ?? VALE_DEF.sub;
    const hide = this.ui.showCrossing(title, sub);
    this.input.jx = 0;
    this.input.jz = 0;
    this.input.attack = false;
    this.autoMove = null;
    this.dash = null;
    this.charge = null;
    const crossing = cross(this, area, arrive, hide, started);
    this.crossing = crossing;
    return crossing;
  },

  /**
   * Takes the player to a place by its name; settles when he has arrived. `first` runs right before he is set down and
   * saved, and not at all when the way fails: whoever asks a fare takes it there.
   */
  travel(
    key: string,
    arg: string | null = null,
    banner: CrossingBanner | null = null,
    first: (() => void) | null = null,
  ): Promise<boolean> {
    if (this.crossing) return this.crossing;
    if (this.dyingT > 0) return Promise.resolve(false);
    const { x, z } = destination(key, arg, this.state.ilha?.nivel);
    if (this.youngAsked({ x, z }, () => void this.travel(key, arg, banner, first))) return Promise.resolve(false);
    const area = areaKeyAt(x);
    this.cancelAction();
    this.autoMove = null;
    this.charge = null;
    this.target = null;
    const text = banner ?? (area === "ilha" ? { title: `Ilha de ${this.state.name}`, sub: ISLAND_TEXTS.sub } : null);
    const { areas } = this.world;
    const arrive = (): void => {
      first?.();
      this.travelPlace(x, z);
    };
    if (areas && !stands(areas, area)) return this.crossTo(area, arrive, text);
    arrive();
    areas?.keepOnly(area);
    return Promise.resolve(true);
  },

  /** Sets the player down at a point, with his mount and the animals that follow him. */
  travelPlace(x: number, z: number): void {
    this.placePlayer(x, z);
    for (const pet of this.pets) {
      if (!pet.alive || pet.mounted || pet.command === "ficar") continue;
      const spot = this.petSpot({ x: x + (Math.random() - 0.5) * 3, z: z + 1.5 + Math.random() * 2 }, pet.radius, pet);
      pet.pos.set(spot.x, this.world.heightAt(spot.x, spot.z), spot.z);
      pet.home.copy(pet.pos);
    }
    this.mount?.pos.copy(this.pos);
    this.fx.emit(x, this.pos.y + 1, z, 40, 0x9ab8ff, { speed: 2, up: 2.5, life: 0.9, hdr: 2 });
    this.sound.play("dash");
    this.save();
  },

  /** An area was built: its creatures and people move in. */
  onAreaMount(id: string, area: MountedArea): void {
    if (areaKeyAt(this.pos.x) === id) this.findFooting();
    for (const zone of this.world.spawnZones) if (zoneArea(zone) === id) this.populate(zone);
    if (this.mobsDivivi) this.stashLocalWild();
    this.postGuards(id);
    this.spawnAreaNPCs(id);
    const emptied = this.srvDepKeys;
    if (emptied?.size)
      for (const node of area.lists.nodes ?? []) if (emptied.has(posKey(node.x, node.z))) this.nodeDeplete(node);
    if (id === "dungeon") this.ossApplySrv();
    if (id === "ilha") this.ilhaOnMount(area);
    const region = REGIONS[id];
    if (region) this.world.mapFor(region.cx);
  },

  /** An area goes: whoever lived there goes with it, and its manager frees the models. */
  onAreaUnmount(id: string, area: MountedArea): void {
    area.extra ??= [];
    const extra: Object3D[] = area.extra;
    const leaves = (creature: Creature): boolean =>
      (this.isLocalWild(creature) && !!creature.zone && zoneArea(creature.zone) === id) || isStray(creature, id);
    const gone = new Set([...this.creatures, ...(this.offlineWild ?? [])].filter(leaves));
    for (const creature of gone) {
      if (creature.corpse && !creature.corpse.gone) this.removeCorpse(creature.corpse);
      creature.dispose();
      if (creature.figure) extra.push(creature.figure.root);
      if (creature.steed) extra.push(creature.steed.root);
    }
    this.creatures = this.creatures.filter((creature) => !gone.has(creature));
    if (this.offlineWild) this.offlineWild = this.offlineWild.filter((creature) => !gone.has(creature));
    if (gone.has(this.target as Creature)) this.target = null;
    if (gone.has(this.hover as Creature)) this.hover = null;
    for (const pet of this.pets) if (gone.has(pet.target as Creature)) pet.target = null;
    if (id === "ilha") this.ilhaFarmUnmount(area);
    this.dropAreaNPCs(id, extra);
    if (this.action && area.lists.nodes?.includes(this.action.node as ResourceNode)) {
      this.action = null;
      this.ui.setProgress(null);
      this.refreshEquipVisual();
    }
    this.interactable = null;
  },

  /** Brings a zone's creatures into being. A boss whom the player slew stays away for his time. */
  populate(zone: SpawnZone): void {
    for (let i = 0; i < clamp(zone.count || 1, 1, 100); i++) {
      const creature = this.newCreature(zone.type, { zone });
      const left = ((this.state.chefes?.[zone.type] ?? 0) - Date.now()) / 1000;
      // No longer than he ever rests: the device's clock may have been put back.
      if (left > 0 && left <= respawnDelay(zone, creature.def)) creature.rest(nowSeconds() + left);
      this.creatures.push(creature);
    }
  },
});

/** An animal that was set free here belongs to no zone. */
const isStray = ({ owner, zone, net, ev, summoned, decor, pen, pos }: Creature, id: string): boolean =>
  !owner && !zone && net == null && !ev && !summoned && !decor && !pen && areaKeyAt(pos.x) === id;

async function cross(
  game: Game,
  area: string,
  arrive: (() => void) | null,
  hide: () => void,
  started: number,
): Promise<boolean> {
  const { areas } = game.world;
  let ok = false;
  // The field `crossing` must be set before anything of this runs.
  await null;
  const instant = !!areas?.instant;
  // Building keeps the page busy: the overlay must stand there before, and be read.
  if (!instant) await drawn();
  const seen = performance.now();
  try {
    ok = (await areas?.mount(area)) ?? false;
    if (ok && !instant) {
      await game.renderer.compileAsync?.(game.scene, game.camera)?.catch(() => {});
      if (game.renderer.properties) preuploadTextures(game.renderer as never, [game.scene]);
    }
    const left = (instant ? 0 : CROSSING_MIN_MS) - (performance.now() - seen);
    if (left > 0) await sleep(left);
  } catch (error) {
    console.warn("travessia", area, error);
  }
  if (ok)
    try {
      arrive?.();
    } catch (error) {
      console.warn("chegada", area, error);
    }
  const here = areaKeyAt(game.pos.x);
  if (ok || areas?.isMounted(here)) areas?.keepOnly(here);
  game.crossing = null;
  hide();
  game.lastCross = { id: area, ok, ms: Math.round(performance.now() - started) };
  if (!ok) game.ui.log("A travessia falhou. Tente de novo.", FAILURE);
  return ok;
}
