import { renderOrder, renderVariants } from "../../client/src/audio/rules/render";
import { Sound } from "../../client/src/audio/sound";
import type { AudibleWorld, MusicContext, SoundName } from "../../client/src/audio/types";

/**
 * The real sound engine and as much of a game as it needs: a listener at (0, 0) who looks north, a world of two
 * fields, and a frame that calls the engine as the game does.
 */
export class Desk {
  sound = new Sound();
  /** The highest sample that left the limiter. */
  peak = 0;
  /** Seconds from the request to the 25th sound and to the last; null while they are missing. */
  times: { first: number | null; all: number | null } = { first: null, all: null };
  bankFrom = "not loaded";
  context: MusicContext = { area: null, night: false, combat: false, enabled: true };
  shore = false;
  fire = false;

  private taps: AnalyserNode[] = [];
  private window = new Float32Array(8192);
  private lastFrame = 0;

  /** Starts the engine. A second call changes to light audio or back, which needs a new one. */
  open(light = false): void {
    const before = this.sound;
    void before.ctx?.close();
    const sound = new Sound();
    sound.enabled = before.enabled;
    Object.assign(sound.music.vol, before.music.vol);
    this.sound = sound;
    this.times = { first: null, all: null };
    this.bankFrom = "loading";
    const start = performance.now();
    const passed = (): number => (performance.now() - start) / 1000;
    const { times } = this;
    sound.bank = new (class extends Map<string, AudioBuffer[]> {
      override set(name: string, buffers: AudioBuffer[]): this {
        super.set(name, buffers);
        if (this.size === 25) times.first = passed();
        return this;
      }
    })();
    sound.init();
    sound.resume();
    sound.lite ||= light;
    void sound.ready.then((complete) => {
      if (complete) times.all = passed();
      this.bankFrom = complete ? "worker" : "main thread, at first use";
    });
    this.tap(sound);
  }

  /** One ear for each side: a single one would hear their average. */
  private tap({ ctx, limiter }: Sound): void {
    this.taps = [];
    if (!ctx || !limiter) return;
    const sides = ctx.createChannelSplitter(2);
    limiter.connect(sides);
    this.taps = [0, 1].map((side) => {
      const tap = ctx.createAnalyser();
      tap.fftSize = this.window.length;
      sides.connect(tap, side);
      return tap;
    });
  }

  private readonly world: AudibleWorld = {
    isWater: (x) => this.shore && x > 5,
    fires: [],
  };

  /** What the game does in each frame. */
  frame(now: number): void {
    const dt = Math.min(0.1, (now - this.lastFrame) / 1000);
    this.lastFrame = now;
    const { sound, world, context } = this;
    world.fires = this.fire ? [{ x: 1.5, y: 0, z: 1 }] : [];
    sound.listen({ x: 0, z: 0 }, null, world);
    context.enabled = sound.enabled;
    if (context.area) sound.music.update(dt, context);
    for (const tap of this.taps) {
      tap.getFloatTimeDomainData(this.window);
      for (const x of this.window) this.peak = Math.max(this.peak, Math.abs(x));
    }
  }

  /** Plays a loop by itself; the answer stops it. */
  playLoop(name: SoundName): (() => void) | null {
    const { ctx, ambBus } = this.sound;
    const buffer = this.sound.buf(name)?.[0];
    if (!ctx || !ambBus || !buffer) return null;
    const source = ctx.createBufferSource();
    source.buffer = buffer;
    source.loop = true;
    source.connect(ambBus);
    source.start();
    return () => {
      source.stop();
      source.disconnect();
    };
  }
}

/** Seconds between two sounds of a kind while the game goes on. */
export function paceOf(name: string): number {
  if (name.startsWith("step_")) return 0.28;
  if (name === "hoof") return 0.15;
  if (["chop", "mine", "dig", "skin"].includes(name)) return 0.45;
  return name.startsWith("swing") || name.startsWith("hit_") ? 0.6 : 1.2;
}

interface BankTime {
  /** Milliseconds to the 25th sound, and to the last. */
  first: number;
  all: number;
}

/** How long the bank takes on the worker and on the main thread. */
export async function timeBank(): Promise<{ worker: BankTime; main: BankTime }> {
  const desk = new Desk();
  desk.open();
  await desk.sound.ready;
  const worker = { first: (desk.times.first ?? 0) * 1000, all: (desk.times.all ?? 0) * 1000 };
  await desk.sound.ctx?.close();
  const start = performance.now();
  const main = { first: 0, all: 0 };
  renderOrder().forEach((name, i) => {
    renderVariants(name);
    if (i === 24) main.first = performance.now() - start;
  });
  main.all = performance.now() - start;
  return { worker, main };
}
