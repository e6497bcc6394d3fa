/*
 * Brings areas into the running world and takes them out again, leaving behind only the memory of
 * used nodes. Mounting loads the kits, then builds synchronously against a view that records
 * lists, fields, colliders and lights in a MountedArea; that same record drives the removal.
 * Freeing comes last and spares whatever the scene, the valley or the cached kits still hold. Seal
 * the base once the valley stands and before any area is freed, or shared materials and textures
 * that are not in the scene lose their protection.
 */
import { Group, type Object3D, type Scene, type Texture } from "three";
import { makeRng } from "../../base/random";
import { posKey } from "../../island/rules/layout";
import { skipHeavyModels } from "../../render/asset-package";
import { unregisterCityParts } from "../../render/city/city-batcher";
import { forgetCells, freezeStatics, groupIntoCells } from "../../render/culling";
import { flagsOf } from "../../render/flags";
import type { MaterialSet, PropModels, Quality, TextureSet } from "../../render/types";
import { AREA_DEFS, BASE_AREA } from "../rules/areas";
import type { Collider, World } from "../types";
import { loadKit } from "./kits";
import { mergeStatic } from "./merge";
import { addSets, closeImage, collectResources, collectValueResources, emptySets, freeSets } from "./resources";
import type {
  AreaBuildContext,
  AreaDef,
  AreaListener,
  Kit,
  KitEntry,
  MakeTerrain,
  MountedArea,
  ResourceSets,
} from "./types";

/** The world lists that an area may add to. */
export const AREA_LISTS = [
  "nodes",
  "stations",
  "interactables",
  "fires",
  "lava",
  "posts",
  "lights",
  "chimneys",
  "torches",
  "doors",
  "traps",
  "torchLights",
  "ticks",
] as const;

export interface AreaEnvironment {
  M: MaterialSet;
  T: TextureSet;
  P: PropModels | null;
  quality: Quality;
  makeTerrain: MakeTerrain;
}

type Lists = { [list: string]: unknown[] | undefined };

/** The world's field of this name as a list, made when there is none. */
function worldList(world: World, name: string): unknown[] {
  const lists = world as unknown as Lists;
  lists[name] ??= [];
  return lists[name];
}

/**
 * Builds an area when somebody goes there and takes it down again; the valley always stands. Everything a builder adds
 * goes through a view of the world that records it, so that the world is afterwards exactly what it was.
 */
export class AreaManager {
  world: World;
  scene: Scene;
  env: AreaEnvironment;
  mounted = new Map<string, MountedArea>();
  /**
   * Keyed by file. An entry whose map is null still counts as loaded; the builder then gets null
   * for that kit.
   */
  kitCache = new Map<string, KitEntry>();
  /** Keeps kits in memory when their area goes. */
  keepKits = false;
  /** Mounts at once, without the crossing's overlay. */
  instant = false;
  listeners: AreaListener[] = [];
  /**
   * One promise for each area on its way. It also keeps that area's kits from being dropped before
   * the build.
   */
  pending = new Map<string, Promise<boolean>>();
  /** Taken down to be built anew: what they hold on the graphics card is there for the next one. */
  private replaced: MountedArea[] = [];
  /**
   * The pictures of the area that went last. The library's shadows remember the last picture that they saw, and may send it
   * to the card once more: so all are freed a second time, and those from files are closed only then.
   */
  private freed: ReadonlySet<Texture> = new Set();
  /**
   * Kit textures already disposed whose images are still open; the next free closes them unless
   * they are in use again.
   */
  private unclosed = new Set<Texture>();
  stats = { mounts: 0, unmounts: 0, lastMs: {} as { [id: string]: number } };
  permanent: ResourceSets | null = null;

  constructor(world: World, scene: Scene, env: AreaEnvironment) {
    this.world = world;
    this.scene = scene;
    this.env = env;
  }

  /** Whatever exists now belongs to the valley and is never freed. */
  sealBase(): void {
    this.permanent = collectResources(this.scene);
    const { M, T, P } = this.env;
    for (const set of [M, T, P]) collectValueResources(set, this.permanent);
  }

  on(listener: AreaListener): void {
    this.listeners.push(listener);
  }

  emit(event: "mount" | "unmount", id: string, area: MountedArea): void {
    for (const listener of this.listeners) {
      // One listener that throws must neither keep the others from hearing of the event nor break
      // off the mount or unmount around it.
      try {
        listener(event, id, area);
      } catch (error) {
        console.warn("área", event, id, error);
      }
    }
  }

  isMounted(id: string): boolean {
    return id === BASE_AREA || this.mounted.has(id);
  }

  list(): string[] {
    return [...this.mounted.keys()];
  }

  kitFiles(id: string): string[] {
    // With no files to wait for, an area counts as ready at once, and kits that are not in the
    // cache reach its builder as null.
    return skipHeavyModels(this.env.quality) ? [] : Object.values(AREA_DEFS[id]?.kits ?? {});
  }

  canSync(id: string): boolean {
    if (this.isMounted(id)) return true;
    return Boolean(AREA_DEFS[id]?.build) && this.kitFiles(id).every((file) => this.kitCache.has(file));
  }

  async loadKits(id: string): Promise<void> {
    const missing = this.kitFiles(id).filter((file) => !this.kitCache.has(file));
    await Promise.all(
      missing.map(async (file) => {
        const map = await loadKit(this.env.quality, file);
        // Two areas may load the same file at once. The first result stays, since a builder may
        // already have used it; the later one is dropped.
        if (this.kitCache.has(file)) return;
        const res = emptySets();
        for (const piece of Object.values(map ?? {})) collectResources(piece, res);
        this.kitCache.set(file, { map, res });
      }),
    );
  }

  async preload(): Promise<void> {
    // One area after another, so a file that a later area shares is already in the cache.
    for (const [id, def] of Object.entries(AREA_DEFS)) if (def.build) await this.loadKits(id);
  }

  mount(id: string): Promise<boolean> {
    if (this.isMounted(id)) return Promise.resolve(true);
    if (!AREA_DEFS[id]?.build) return Promise.resolve(false);
    const running = this.pending.get(id);
    if (running) return running;
    const mounting = (async () => {
      try {
        await this.loadKits(id);
        // Gives the page a turn between loading and the build, which blocks until it is done.
        await new Promise((resolve) => setTimeout(resolve));
        return this.mountSync(id);
      } finally {
        this.pending.delete(id);
      }
    })();
    // The function above runs only to its first await before this line, so its finally cannot
    // delete the entry before it is set.
    this.pending.set(id, mounting);
    return mounting;
  }

  async idle(): Promise<void> {
    // Waits for the mounts pending at this moment, not for later ones, and does not reject when
    // one fails.
    await Promise.allSettled(this.pending.values());
  }

  mountSync(id: string): boolean {
    if (this.isMounted(id)) return true;
    const def = AREA_DEFS[id];
    // Never loads anything: with a kit still missing the answer is false, and the caller has to
    // use mount.
    if (!def?.build || !this.canSync(id)) return false;
    const start = performance.now();
    const area = this.newArea(id);
    this.scene.add(area.grp);
    try {
      this.build(def, area);
    } catch (error) {
      console.warn("área", "mount", id, error);
      // Colliders and lights enter the world while the builder runs, so a failed build has to be
      // taken back too. The group must leave the scene before free, which spares everything it
      // still finds there.
      this.takeDown(area);
      this.free(area);
      return false;
    }
    this.mounted.set(id, area);
    this.stats.mounts++;
    this.stats.lastMs[id] = Math.round(performance.now() - start);
    this.emit("mount", id, area);
    return true;
  }

  /**
   * Takes an area down. Whoever builds it anew at once says so: its programs and pictures then stay until `keepOnly`,
   * and the new one shares them instead of waiting for the graphics card.
   */
  unmount(id: string, anew = false): boolean {
    const area = this.mounted.get(id);
    if (!area) return false;
    // Emptied right before the event, so that listeners can put further roots here; free collects
    // their resources along with the group's.
    area.extra = [];
    this.emit("unmount", id, area);
    // Only after the event, so listeners still find the area mounted, but before free, or the area
    // would count as a user of its own kits and they would stay.
    this.mounted.delete(id);
    this.rememberNodes(area);
    this.takeDown(area);
    if (anew) this.replaced.push(area);
    else this.free(area);
    this.stats.unmounts++;
    return true;
  }

  keepOnly(id: string): void {
    for (const other of this.list()) if (other !== id) this.unmount(other);
    // splice empties the list as it hands the areas over, so none is freed twice.
    for (const area of this.replaced.splice(0)) this.free(area);
  }

  purgeKits(): void {
    const gone = emptySets();
    for (const [file, entry] of this.kitCache) {
      if (this.kitInUse(file)) continue;
      // Leaves the cache before the protected resources are gathered; a cached kit would protect
      // itself.
      this.kitCache.delete(file);
      addSets(gone, entry.res);
    }
    freeSets(gone, this.protectedResources());
    for (const texture of gone.texs) this.unclosed.add(texture);
  }

  /** Whether a mounted area, or one on its way, was built from the file. */
  private kitInUse(file: string): boolean {
    return [...this.mounted.keys(), ...this.pending.keys()].some((id) => this.kitFiles(id).includes(file));
  }

  private newArea(id: string): MountedArea {
    const grp = new Group();
    grp.name = `area ${id}`;
    Object.assign(flagsOf(grp), { area: id, noCull: true });
    // The group stays at the origin. A position set on it would have no effect without a call to
    // updateMatrix.
    grp.matrixAutoUpdate = false;
    return { id, grp, cols: [], lights: [], cells: [], lists: {}, scal: {}, kits: this.kitFiles(id) };
  }

  private build(def: AreaDef, area: MountedArea): void {
    const { world, env } = this;
    const view = this.recordingView(area);
    const kits: { [name: string]: Kit | null } = {};
    for (const [name, file] of Object.entries(def.kits)) kits[name] = this.kitCache.get(file)?.map ?? null;
    // A push straight into a world list bypasses the record and would stay after the area is gone;
    // comparing the lengths before and after the build brings it to light.
    const lengths = AREA_LISTS.map((name) => worldList(world, name).length);
    const build = def.build as ((context: AreaBuildContext) => void) | undefined;
    // The generator starts from the definition's own seed on each build, so nodes placed with it
    // land on the same spots again, and remembered nodes are found by position.
    build?.({ world: view, grp: area.grp, ...env, rng: makeRng(def.seed), mergeStatic, kits });
    AREA_LISTS.forEach((name, i) => {
      if (worldList(world, name).length !== lengths[i])
        console.warn(`área ${def.id}: a construção escreveu direto em world.${name}`);
    });
    // Has to come first: recalling nodes and finding the moving objects both read area.lists,
    // which is filled here.
    this.mergeView(view, area);
    this.recallNodes(area);
    world.nodeMap = null;
    const moving = movingObjects(area);
    freezeStatics(area.grp.children, moving);
    area.grp.updateMatrixWorld(true);
    groupIntoCells(area.grp, area.grp.children, moving, area.cells);
  }

  /** Reads fall through to the world; what is added or set stays here until the build is done. */
  private recordingView(area: MountedArea): World {
    const { grid, lightPool } = this.world;
    const view = Object.create(this.world) as World & Lists;
    // Own empty lists hide the world's, so a builder that reads world.nodes sees only what it has
    // added itself.
    for (const name of AREA_LISTS) (view as Lists)[name] = [];
    const recorder = Object.create(grid) as typeof grid;
    recorder.add = (...args: Parameters<typeof grid.add>): Collider => {
      // Called on the real grid, so that whatever the grid assigns to its own fields lands there
      // and not on the recorder. The collider takes effect at once, not at the merge.
      const collider = grid.add(...args);
      area.cols.push(collider);
      return collider;
    };
    view.grid = recorder;
    if (lightPool) {
      const lights = Object.create(lightPool) as typeof lightPool;
      lights.add = (source) => {
        area.lights.push(source);
        return lightPool.add(source);
      };
      view.lightPool = lights;
    }
    return view;
  }

  private mergeView(view: World, area: MountedArea): void {
    // Object.entries lists own properties only, which is exactly what the builder set; inherited
    // world fields do not appear.
    for (const [name, value] of Object.entries(view)) {
      if (name === "grid" || name === "lightPool") continue;
      if (Array.isArray(value)) {
        // worldList would otherwise make a new, empty field in the world for this name.
        if (!value.length && !(AREA_LISTS as readonly string[]).includes(name)) continue;
        worldList(this.world, name).push(...value);
        area.lists[name] = value;
      } else {
        (this.world as unknown as Record<string, unknown>)[name] = value;
        area.scal[name] = value;
      }
    }
  }

  private recallNodes(area: MountedArea): void {
    const { nodeMem } = this.world;
    if (!nodeMem) return;
    for (const node of area.lists.nodes ?? []) {
      const key = posKey(node.x, node.z);
      const memory = nodeMem.get(key);
      if (!memory) continue;
      // A memory serves once. Full nodes are not written down, so an old entry left here would
      // come back after the node had refilled.
      nodeMem.delete(key);
      Object.assign(node, memory);
      // Copying the charges does not change how the world treats a spent node, so it is told
      // separately.
      if (node.charges === 0) this.world.setNodeState(node, false);
    }
  }

  private rememberNodes(area: MountedArea): void {
    this.world.nodeMem ??= new Map();
    // A node at 2 of 5 is noted and one at 5 of 5 is not; those with srvDep set are passed over.
    // The key is the position, because a rebuilt area has new node objects.
    for (const node of area.lists.nodes ?? [])
      if (node.charges < node.max && !node.srvDep)
        this.world.nodeMem.set(posKey(node.x, node.z), { charges: node.charges, respawn: node.respawn });
  }

  /** Takes everything recorded out of the world again, also after a build that failed half-way. */
  private takeDown(area: MountedArea): void {
    const { world } = this;
    for (const [name, items] of Object.entries(area.lists)) {
      const gone = new Set(items);
      const list = worldList(world, name);
      let kept = 0;
      // Compacts in place, so holders of the array keep a valid reference: from a, b, c, d without
      // b and c, d moves to index 1 and the length becomes 2.
      for (const item of list) if (!gone.has(item)) list[kept++] = item;
      list.length = kept;
    }
    const fields = world as unknown as Record<string, unknown>;
    // Deleted only while it still holds this area's value; a different one set since then stays.
    for (const [name, value] of Object.entries(area.scal)) if (fields[name] === value) delete fields[name];
    for (const collider of area.cols) world.grid.remove(collider);
    for (const light of area.lights) world.lightPool?.remove(light);
    forgetCells(area.cells);
    unregisterCityParts(area.grp);
    world.nodeMap = null;
    this.scene.remove(area.grp);
  }

  private free(area: MountedArea): void {
    const candidates = collectResources(area.grp);
    for (const root of area.extra ?? []) collectResources(root, candidates);
    const kitTextures = new Set<Texture>();
    if (!this.keepKits)
      for (const file of area.kits) {
        const entry = this.kitCache.get(file);
        // A kit shared with another mounted or pending area stays cached; the last user to go
        // takes it along.
        if (!entry || this.kitInUse(file)) continue;
        this.kitCache.delete(file);
        addSets(candidates, entry.res);
        for (const texture of entry.res.texs) kitTextures.add(texture);
      }
    // Gathered only after the unused kits have left the cache, since cached kits are protected.
    const keep = this.protectedResources();
    for (const mesh of candidates.inst) mesh.dispose();
    for (const skeleton of candidates.skel) if (!keep.skel.has(skeleton)) skeleton.dispose();
    freeSets(candidates, keep);
    // Textures of the area freed before this one are disposed again here, and kit images left open
    // then are closed now, unless something uses them once more.
    for (const texture of new Set([...this.freed, ...this.unclosed])) {
      if (keep.texs.has(texture)) continue;
      texture.dispose();
      if (this.unclosed.has(texture)) closeImage(texture);
    }
    // From here on both sets speak of the area just freed, whose turn comes at the next call.
    this.freed = candidates.texs;
    this.unclosed = kitTextures;
  }

  private protectedResources(): ResourceSets {
    // Worked out anew on each call, because the scene and the kit cache change between calls.
    const keep = collectResources(this.scene);
    if (this.permanent) addSets(keep, this.permanent);
    for (const { res } of this.kitCache.values()) addSets(keep, res);
    return keep;
  }
}

/** Flames, doors and traps move: their matrices stay alive. */
function movingObjects({ lists }: MountedArea): Set<Object3D> {
  const moving = new Set<Object3D>();
  // Entries without a mesh are skipped. What is added here is handed to freezeStatics and
  // groupIntoCells as moving.
  const add = (object: Object3D | null | undefined) => object && moving.add(object);
  for (const fire of (lists.fires ?? []) as World["fires"]) add(fire.flame);
  for (const door of (lists.doors ?? []) as NonNullable<World["doors"]>) add(door.mesh);
  for (const trap of (lists.traps ?? []) as NonNullable<World["traps"]>) {
    add(trap.mesh);
    add(trap.piv);
  }
  return moving;
}
