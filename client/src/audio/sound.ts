import type { Camera } from "three";
import { clamp, finite } from "../base/numbers";
import { coarsePointer } from "../base/pointer";
import { nativeRandom } from "../base/random";
import { Music } from "./music";
import { type RenderedSound, renderVariants } from "./rules/render";
import { type EffectName, SOUND_ALIASES, SOUNDS } from "./rules/sounds";
import { loudnessAt, panAt, whoGivesWay } from "./rules/voices";
import type { AudibleWorld, Listener, MusicEngine, PlayOptions, SfxWorkerMessage, SoundName, Voice } from "./types";

/** Seconds without a first sound after which the worker is given up. */
const WORKER_PATIENCE = 15;
/** Volumes below this are not worth a node. */
const INAUDIBLE = 0.012;
const RANGE = 32;
const LOG_LENGTH = 60;

/**
 * The one sound engine. It owns the audio context and its buses, the rendered sounds and the playing voices, and the
 * music player. Silent until `init`, and for good where there is no audio: in Node, or when the browser refuses it.
 */
export class Sound implements MusicEngine {
  ctx: AudioContext | null = null;
  /** The box "Som" of the settings. */
  enabled = true;
  /** Reduced audio: phones, and the lowest quality. */
  lite = coarsePointer();
  readonly music: Music = new Music(this);

  bank = new Map<string, AudioBuffer[]>();
  /** In the order in which they were started. */
  voices: Voice[] = [];
  /** By sound: the audio clock at its last start, and its last variant. */
  last = new Map<string, number>();
  lastVar = new Map<string, number>();
  /** The last plays, oldest first. */
  log: string[] = [];
  stats = { nodes: 0, played: 0, dropped: 0, stolen: 0, peak: 0 };

  lis: Listener = { x: 0, z: 0, rx: 1, rz: 0, ok: false };
  world: Partial<AudibleWorld> | null = null;

  /** Settles when the worker is through: true with all sounds, false when the rest is rendered at first use. */
  ready: Promise<boolean> = Promise.resolve(false);
  worker: Worker | null = null;

  limiter: DynamicsCompressorNode | null = null;
  mix: GainNode | null = null;
  master: GainNode | null = null;
  uiBus: GainNode | null = null;
  ambBus: GainNode | null = null;

  /** How many effects may sound at once. */
  get maxVoices(): number {
    return this.lite ? 10 : 18;
  }

  init(): void {
    if (this.ctx || typeof AudioContext === "undefined") return;
    try {
      const ctx = new AudioContext();
      this.buildGraph(ctx);
      this.ctx = ctx;
      this.applyVolume();
      this.loadBank();
      this.sleepWhileHidden(ctx);
    } catch (error) {
      this.ctx = null;
      console.warn("som indisponível", error);
    }
  }

  /** Three buses into one mix, and a limiter behind it. The music joins at the mix. */
  buildGraph(ctx: BaseAudioContext): void {
    const limiter = ctx.createDynamicsCompressor();
    limiter.threshold.value = -8;
    limiter.knee.value = 6;
    limiter.ratio.value = 10;
    limiter.attack.value = 0.003;
    limiter.release.value = 0.2;
    limiter.connect(ctx.destination);
    const into = (target: AudioNode): GainNode => {
      const gain = ctx.createGain();
      gain.connect(target);
      return gain;
    };
    this.limiter = limiter;
    this.mix = into(limiter);
    this.master = into(this.mix);
    this.uiBus = into(this.mix);
    this.ambBus = into(this.mix);
  }

  /**
   * Loops never stop by themselves: a hidden page would go on blowing wind. The context is suspended when all has faded
   * out, because it stops in the middle of a wave, which clicks.
   */
  private sleepWhileHidden(ctx: AudioContext): void {
    let bedtime: ReturnType<typeof setTimeout> | undefined;
    const fadeTo = (level: number): void => {
      this.mix?.gain.setTargetAtTime(level, ctx.currentTime, 0.02);
    };
    document.addEventListener("visibilitychange", () => {
      if (document.hidden && ctx.state === "running") {
        fadeTo(0);
        bedtime = setTimeout(() => void ctx.suspend().catch(() => {}), 150); // ms: seven times the fade's constant
      } else if (!document.hidden && bedtime !== undefined) {
        clearTimeout(bedtime);
        bedtime = undefined;
        fadeTo(1);
        ctx.resume().catch(() => {}); // also when it is still falling asleep
      }
    });
  }

  /** For every gesture that can start play. Browsers let no sound out before one. */
  resume(): void {
    // Some phones have states of their own. Without a gesture the promise never settles, so nobody waits for it.
    if (this.ctx && this.ctx.state !== "running") this.ctx.resume().catch(() => {});
  }

  /** Carries the effects volume to the buses, at once or with a time constant in seconds. */
  applyVolume(timeConstant = 0): void {
    const { ctx, master, uiBus, ambBus, music } = this;
    if (!ctx) return;
    const set = (bus: GainNode | null, share: number): void => {
      const volume = share * music.vol.sfx;
      if (timeConstant > 0) bus?.gain.setTargetAtTime(volume, ctx.currentTime, timeConstant);
      else if (bus) bus.gain.value = volume;
    };
    set(master, 0.42);
    set(uiBus, 0.32);
    set(ambBus, 0.5);
  }

  /** Has all sounds rendered on another thread. Whatever does not arrive is rendered here, at its first use. */
  loadBank(): void {
    let worker: Worker;
    try {
      worker = new Worker(new URL("./sfx-worker.ts", import.meta.url), { type: "module" });
    } catch {
      return;
    }
    this.worker = worker;
    this.ready = new Promise((resolve) => {
      const end = (complete: boolean): void => {
        if (this.worker !== worker) return;
        this.worker = null;
        worker.terminate();
        resolve(complete);
      };
      worker.onmessage = ({ data }: MessageEvent<SfxWorkerMessage>) => {
        if ("done" in data) end(true);
        else this.store(data.name, data.vars);
      };
      worker.onerror = (event) => {
        event.preventDefault(); // The game loses nothing by it, so nobody is told.
        end(false);
      };
      setTimeout(() => {
        if (!this.bank.size) end(false);
      }, WORKER_PATIENCE * 1000);
      worker.postMessage({});
    });
  }

  private store(name: string, variants: RenderedSound[]): AudioBuffer[] {
    const buffers = variants.map(({ data, sr }) => {
      const buffer = this.ctx!.createBuffer(1, data.length, sr);
      buffer.copyToChannel(data, 0);
      return buffer;
    });
    this.bank.set(name, buffers);
    return buffers;
  }

  /** A sound's variants; null while they may still come from the worker. */
  buf(name: SoundName): AudioBuffer[] | null {
    const known = this.bank.get(name);
    if (known) return known;
    if (this.worker || !this.ctx || !(name in SOUNDS)) return null;
    return this.store(name, renderVariants(name));
  }

  /** Once a frame: where the player stands, and which way the camera looks. */
  listen(
    pos: { x: number; z: number },
    camera?: Pick<Camera, "matrixWorld"> | null,
    world?: Partial<AudibleWorld>,
  ): void {
    const { lis } = this;
    lis.x = pos.x;
    lis.z = pos.z;
    lis.ok = true;
    if (world) this.world = world;
    const matrix = camera?.matrixWorld?.elements;
    if (!matrix) return;
    const length = Math.sqrt(matrix[0] * matrix[0] + matrix[2] * matrix[2]) || 1;
    lis.rx = matrix[0] / length;
    lis.rz = matrix[2] / length;
  }

  /** Plays an effect; null when it is not heard. */
  play(asked: SoundName, options: PlayOptions = {}): Voice | null {
    const { ctx } = this;
    if (!ctx || !this.enabled) return null;
    const name = SOUND_ALIASES[asked] ?? (asked as EffectName);
    const def = SOUNDS[name];
    if (!def || def.loop) return null;

    const now = ctx.currentTime;
    if (now - (this.last.get(name) ?? -9) < (def.gap ?? 0.04)) return this.refuse();
    let volume = (def.vol ?? 0.5) * (options.vol ?? 1);
    let pan = clamp(finite(options.pan, 0), -1, 1);
    if (options.at && this.lis.ok) {
      const dx = options.at.x - this.lis.x;
      const dz = options.at.z - this.lis.z;
      const distance = Math.sqrt(dx * dx + dz * dz);
      const range = options.range || RANGE;
      if (distance > range) return this.refuse();
      volume *= loudnessAt(distance, range);
      pan = panAt(dx, dz, distance, this.lis);
    }
    // Asked this way round, a volume that is no number is refused too: the browser would throw on it.
    if (!(volume >= INAUDIBLE && volume < Infinity)) return this.refuse();
    const variants = this.buf(name);
    if (!variants?.length) return null;

    this.reap(now);
    const pri = finite(options.pri, def.pri ?? 1);
    const loser = whoGivesWay(this.voices, { name, pri }, def.max ?? 3, this.maxVoices);
    if (loser === "refuse") return this.refuse();
    if (loser) this.kill(loser, now);

    const buffer = variants[this.nextVariant(name, variants.length)]!;
    const wanted = finite(options.rate, 1);
    const rate = (wanted > 0 ? wanted : 1) * (1 + (2 * nativeRandom() - 1) * (def.pitch ?? 0.05));
    volume *= 0.85 + 0.15 * nativeRandom();

    const src = ctx.createBufferSource();
    src.buffer = buffer;
    src.playbackRate.value = rate;
    const g = ctx.createGain();
    g.gain.value = volume;
    src.connect(g);
    let last: AudioNode = g;
    if (Math.abs(pan) > 0.08) {
      const panner = ctx.createStereoPanner();
      panner.pan.value = pan;
      last = g.connect(panner);
    }
    last.connect((def.bus === "ui" ? this.uiBus : def.bus === "amb" ? this.ambBus : this.master)!);
    const t0 = now + Math.max(0, finite(options.delay, 0));
    src.start(t0);
    src.onended = () => {
      src.disconnect();
      g.disconnect();
      last.disconnect();
    };

    const voice: Voice = { name, src, g, pri, t0, end: t0 + buffer.duration / rate + 0.05 };
    this.voices.push(voice);
    this.last.set(name, now);
    this.stats.nodes += last === g ? 2 : 3;
    this.stats.played++;
    this.stats.peak = Math.max(this.stats.peak, this.voices.length);
    this.log.push(name);
    if (this.log.length > LOG_LENGTH) this.log.shift();
    return voice;
  }

  private refuse(): null {
    this.stats.dropped++;
    return null;
  }

  /** Never the same twice running. */
  private nextVariant(name: string, count: number): number {
    let variant = Math.floor(nativeRandom() * count);
    if (count > 1 && variant === this.lastVar.get(name)) variant = (variant + 1) % count;
    this.lastVar.set(name, variant);
    return variant;
  }

  /** A blow on a material. Those without a sound of their own sound like flesh. */
  hit(material: string, options: PlayOptions = {}): Voice | null {
    const name = `hit_${material}`;
    const voice = this.play(name in SOUNDS ? (name as SoundName) : "hit_flesh", options);
    if (options.crit) this.play("crit", { at: options.at, vol: 0.8 });
    return voice;
  }

  /** Forgets the voices that have ended. */
  reap(now: number): void {
    const { voices } = this;
    let kept = 0;
    for (const voice of voices) if (voice.end > now) voices[kept++] = voice;
    voices.length = kept;
  }

  /** Fades a voice out within a few milliseconds, also one that has not begun. */
  kill(voice: Voice, now: number): void {
    const { gain } = voice.g;
    try {
      const held = gain.value;
      gain.cancelScheduledValues(now);
      gain.setValueAtTime(held, now);
      gain.linearRampToValueAtTime(0, now + 0.03);
      voice.src.stop(now + 0.035);
    } catch {
      // It has stopped by itself.
    }
    voice.end = 0;
    const at = this.voices.indexOf(voice);
    if (at >= 0) this.voices.splice(at, 1);
    this.stats.stolen++;
  }
}
