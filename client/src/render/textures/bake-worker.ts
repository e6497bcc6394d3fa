import { openBakedStore } from "./baked-store";
import { type BakeJob, bakeByName } from "./baking-list";
import { type Baked, FOLIAGE, loneCanvas, paintFoliage, scrambles } from "./foliage-sheets";

/** Bakes textures on a thread of its own. The name of a built file tells its contents; that of a source does not. */
const store = import.meta.env.DEV ? Promise.resolve(null) : openBakedStore(self.location.pathname);

const bake = (job: BakeJob): Baked => (job.name === FOLIAGE ? paintFoliage(job.size, loneCanvas) : bakeByName(job));

/** Every buffer is handed over, not copied. */
function buffersOf(baked: Baked): Transferable[] {
  if (!baked) return [];
  if ("map" in baked) return [baked.map.buffer, baked.normalMap.buffer];
  return Object.values(baked).flatMap((levels) => levels.map(({ data }) => data.buffer));
}

async function make(job: BakeJob): Promise<Baked> {
  const kept = await store;
  const found = await kept?.find(job);
  if (found) return found;
  const baked = bake(job);
  // It is copied before it is handed over. Noise is not worth keeping: the player may change that setting.
  if (baked && !(job.name === FOLIAGE && scrambles(loneCanvas))) kept?.keep(job, baked);
  return baked;
}

/**
 * The page waits for an answer to each job: null says that it must bake this one itself. The page's own null ends the
 * worker, which must not happen while it writes.
 */
self.onmessage = async ({ data: job }: MessageEvent<BakeJob | null>) => {
  if (!job) {
    await (await store)?.close();
    self.close();
    return;
  }
  const baked = await make(job).catch(() => null);
  (self.postMessage as (message: Baked, transfer: Transferable[]) => void)(baked, buffersOf(baked));
};
