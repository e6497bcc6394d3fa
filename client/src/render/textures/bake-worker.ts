import { openBakedStore } from "./baked-store";
import { type BakeJob, bakeByName } from "./baking-list";
import { type Baked, FOLIAGE, loneCanvas, paintFoliage } from "./foliage-sheets";

/** Bakes textures on a thread of its own. The name of a built file tells its contents; that of a source does not. */
const store = import.meta.env.DEV ? Promise.resolve(null) : openBakedStore(self.location.pathname);

const bake = (job: BakeJob): Baked => (job.name === FOLIAGE ? paintFoliage(job.size, loneCanvas) : bakeByName(job));

/** Every buffer is handed over, not copied. */
function buffersOf(baked: Baked): Transferable[] {
  if (!baked) return [];
  if ("map" in baked) return [baked.map.buffer, baked.normalMap.buffer];
  return Object.values(baked).flatMap((levels) => levels.map(({ data }) => data.buffer));
}

self.onmessage = async ({ data: job }: MessageEvent<BakeJob>) => {
  const kept = await store;
  const found = await kept?.find(job).catch(() => null);
  const baked = found ?? bake(job);
  if (!found && baked) kept?.keep(job, baked); // copies it before it is handed over
  (self.postMessage as (message: Baked, transfer: Transferable[]) => void)(baked, buffersOf(baked));
};
