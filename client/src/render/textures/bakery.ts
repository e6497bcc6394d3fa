import { inTime } from "../../base/in-time";
import type { BakedSurface } from "./bake";
import { type BakeJob, bakeByName } from "./baking-list";
import { type Baked, FOLIAGE, type FoliageSheets, pageCanvas, paintFoliage } from "./foliage-sheets";

interface Order {
  job: BakeJob;
  /** Null when no worker could do it. */
  resolve(baked: Baked): void;
}

const MOST_WORKERS = 3;

/** Milliseconds for one texture. A slow phone needs a third of that for the largest. */
const PATIENCE = 12_000;

const bakeHere = (job: BakeJob): Baked => (job.name === FOLIAGE ? paintFoliage(job.size, pageCanvas) : bakeByName(job));

/**
 * Has textures baked by some workers side by side, while the page goes on building. Where there are no workers, or their
 * file does not come, the page bakes them itself.
 */
export class Bakery {
  private readonly orders: Order[] = [];
  private readonly workers = new Set<Worker>();
  private readonly idle = new Set<Worker>();

  constructor() {
    if (typeof Worker === "undefined") return;
    const count = Math.min(MOST_WORKERS, Math.max(1, (navigator.hardwareConcurrency || 2) - 1));
    for (let i = 0; i < count; i++) {
      try {
        const worker = new Worker(new URL("./bake-worker.ts", import.meta.url), { type: "module" });
        this.workers.add(worker);
        this.idle.add(worker);
      } catch {
        return;
      }
    }
  }

  bake(name: string, size: number): Promise<BakedSurface> {
    return this.order({ name, size }) as Promise<BakedSurface>;
  }

  /** Null without a page. */
  plants(size: number): Promise<FoliageSheets | null> {
    return this.order({ name: FOLIAGE, size }) as Promise<FoliageSheets | null>;
  }

  close(): void {
    for (const worker of this.workers) this.dismiss(worker);
  }

  /** A worker ends itself when all is written: some browsers lock a store for good if its writer is ended. */
  private dismiss(worker: Worker): void {
    this.idle.delete(worker);
    if (this.workers.delete(worker)) worker.postMessage(null);
  }

  private async order(job: BakeJob): Promise<Baked> {
    const baked = await new Promise<Baked>((resolve) => {
      this.orders.push({ job, resolve });
      this.handOut();
    });
    return baked ?? bakeHere(job);
  }

  private handOut(): void {
    if (!this.workers.size) {
      // One after the other, so that the loading screen can move between them.
      for (const { resolve } of this.orders.splice(0)) setTimeout(() => resolve(null));
      return;
    }
    for (const worker of this.idle) {
      const order = this.orders.shift();
      if (!order) return;
      this.idle.delete(worker);
      const answer = new Promise<Baked>((resolve, reject) => {
        worker.onmessage = ({ data }: MessageEvent<Baked>) => resolve(data);
        worker.onerror = () => {
          this.dismiss(worker); // it may have failed after its answer
          reject(new Error("the worker failed"));
        };
      });
      inTime(answer, PATIENCE).then(
        (baked) => {
          if (this.workers.has(worker)) this.idle.add(worker);
          order.resolve(baked);
          this.handOut();
        },
        () => {
          this.dismiss(worker);
          this.orders.unshift(order);
          this.handOut();
        },
      );
      worker.postMessage(order.job);
    }
  }
}
