import type { BakedSurface } from "./bake";
import { type BakeJob, bakeByName } from "./baking-list";
import { cutoutLevels, type Level } from "./cutout-levels";

/** Pixels that were painted on a canvas, to be made into all sizes of a cut-out picture. */
export interface CutoutJob {
  painted: Uint8Array<ArrayBuffer>;
  size: number;
}

export type BakeRequest = BakeJob | CutoutJob;
export type BakeAnswer = { baked: BakedSurface } | { levels: Level[] };

interface Order {
  request: BakeRequest;
  resolve(answer: BakeAnswer): void;
}

const MOST_WORKERS = 3;

const workHere = (request: BakeRequest): BakeAnswer =>
  "painted" in request ? { levels: cutoutLevels(request.painted, request.size) } : { baked: bakeByName(request) };

/**
 * Has textures baked by some workers side by side, while the page goes on building. Where there are no workers, or their
 * file does not come, the page bakes them itself.
 */
export class Bakery {
  private readonly orders: Order[] = [];
  private readonly workers: Worker[] = [];

  constructor() {
    if (typeof Worker === "undefined") return;
    const count = Math.min(MOST_WORKERS, Math.max(1, (navigator.hardwareConcurrency || 2) - 1));
    for (let i = 0; i < count; i++) {
      try {
        this.hire(new Worker(new URL("./bake-worker.ts", import.meta.url), { type: "module" }));
      } catch {
        return;
      }
    }
  }

  async bake(name: string, size: number): Promise<BakedSurface> {
    const answer = await this.order({ name, size });
    return (answer as { baked: BakedSurface }).baked;
  }

  /** Takes the painted bytes away. */
  async cutOut(painted: Uint8Array<ArrayBuffer>, size: number): Promise<Level[]> {
    const answer = await this.order({ painted, size });
    return (answer as { levels: Level[] }).levels;
  }

  close(): void {
    for (const worker of this.workers) worker.terminate();
    this.workers.length = 0;
  }

  private readonly idle = new Set<Worker>();

  private hire(worker: Worker): void {
    this.workers.push(worker);
    this.idle.add(worker);
  }

  private order(request: BakeRequest): Promise<BakeAnswer> {
    return new Promise((resolve) => {
      this.orders.push({ request, resolve });
      this.handOut();
    });
  }

  private handOut(): void {
    if (!this.workers.length) {
      for (const { request, resolve } of this.orders.splice(0)) setTimeout(() => resolve(workHere(request)));
      return;
    }
    for (const worker of this.idle) {
      const order = this.orders.shift();
      if (!order) return;
      this.idle.delete(worker);
      worker.onmessage = ({ data }: MessageEvent<BakeAnswer>) => {
        this.idle.add(worker);
        order.resolve(data);
        this.handOut();
      };
      worker.onerror = () => {
        this.workers.splice(this.workers.indexOf(worker), 1);
        worker.terminate();
        this.orders.unshift(order);
        this.handOut();
      };
      worker.postMessage(order.request);
    }
  }
}
