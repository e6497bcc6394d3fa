/*
 * Checks the sound bank, voice limits, positional audio, game events, pooled visual effects and
 * the lighter music. The checks on the running game's audio wait for `readySound` before they play
 * anything. Most then follow one pattern: note `stats.played`, cause something in the game, and
 * ask `soundsSince` what was heard after that mark. Costs are measured by counting, either audio
 * nodes through `countAudioNodes` or calls through a wrapper put over a method. Input, time and
 * spell state are set by hand, so the order of steps inside a check matters.
 */
import type { Material, Mesh } from "three";
import { Music } from "../../../../audio/music";
import { type EffectName, SOUNDS, type SoundDef } from "../../../../audio/rules/sounds";
import type { MusicEngine, SoundName } from "../../../../audio/types";
import { AREAS } from "../../../../world/terrain/valley";
import { openField, target } from "../../fixtures/field";
import { lakeShore, standAtShore } from "../../fixtures/shore";
import { countAudioNodes, playInRealTime, readySound, silence, soundsSince } from "../../fixtures/sound";
import { waitFrames } from "../../fixtures/wait";
import { checksOf } from "../../registry";
import { swap } from "../../undo";

const check = checksOf("som");

const sounds = Object.entries(SOUNDS) as [EffectName, SoundDef][];

check(
  271,
  "banco pré-gerado: todo som existe, com variações, e tocar custa no máximo 3 nós (fonte + ganho + pan)",
  async (a, d) => {
    const { g } = d;
    const { sound } = g;
    await readySound(a, g);
    for (const [name, { vars }] of sounds) {
      // A sound missing from the bank becomes an empty list, which fails the comparison with
      // `vars`; the duration test alone would accept it.
      const buffers = sound.buf(name) ?? [];
      a.eq(buffers.length, vars, `${name}: variações`);
      a.ok(
        buffers.every(({ duration }) => duration > 0.04 && duration < 7),
        `${name}: duração`,
      );
    }
    // Looping sounds are left out, so the budget of three nodes each applies to one-shot effects.
    const effects = sounds.filter(([, { loop }]) => !loop);
    const nodes = await countAudioNodes(g, () => {
      for (const [name] of effects) {
        // Each effect starts from silence, so those played before it do not compete with it for
        // voices.
        silence(sound);
        // Placing the sound 5 to the side of the listener makes it positional, so panning is part
        // of the measured cost.
        a.ok(sound.play(name, { at: { x: sound.lis.x + 5, z: sound.lis.z }, vol: 1 }), `${name} toca`);
      }
    });
    const made = nodes.createOscillator || nodes.createBiquadFilter || nodes.createConvolver;
    a.ok(!made, "só sons prontos: sem osciladores, filtros ou eco");
    a.ok(nodes.total <= 3 * effects.length, `${nodes.total} nós para ${effects.length} sons`);
  },
);

/**
 * Maps a creature type to the sound a hit on it must make; one type stands for each material.
 */
const MATERIALS = {
  troll: "hit_flesh",
  esqueleto: "hit_bone",
  golem_basalto: "hit_stone",
  caranguejo: "hit_armor",
};

check(
  272,
  "golpe corpo a corpo: no máximo 7 nós de áudio por golpe (pior caso) e o som do acerto segue o material do alvo",
  async (a, d) => {
    const { g } = d;
    await readySound(a, g);
    openField(d, 40);
    d.equip("espada_larga");
    d.skills({ espadas: 100, taticas: 100 });
    d.god();
    for (const [type, expected] of Object.entries(MATERIALS)) {
      d.clearArea();
      const creature = target(d, type, 1.6, 99999);
      creature.target = g.me;
      creature.status.para = 999;
      let hits = 0;
      const resolve = g.resolvePlayerHit;
      // The wrapper counts the blow and passes `this` and the arguments on, so combat behaves as
      // before. The original is put back by hand at the end of each round; otherwise the wrappers
      // would stack up, one per creature type.
      swap(g, "resolvePlayerHit", function (this: typeof g, ...args: Parameters<typeof resolve>) {
        hits++;
        return resolve.apply(this, args);
      });
      // Marks the position in the play count before the attack begins, so that only sounds from
      // this fight are examined.
      const { played } = g.sound.stats;
      g.input.attack = true;
      const nodes = await countAudioNodes(g, () => d.withRng("lucky", () => playInRealTime(d, 3)));
      g.input.attack = false;
      g.resolvePlayerHit = resolve;
      d.remove(creature);
      const heard = soundsSince(g, played);
      a.gt(hits, 1, `${type}: golpes`);
      a.ok(heard.includes(expected), `${type}: ${expected} (${[...new Set(heard)].join(", ")})`);
      a.ok(
        heard.some((name) => name.startsWith("swing")),
        `${type}: som do golpe`,
      );
      a.ok(!nodes.createOscillator && !nodes.createBiquadFilter, `${type}: só sons prontos`);
      // The cost is averaged over the blows: 14 nodes in 2 blows is 7.0 and passes. With no blows
      // the division gives no finite number, and the check fails.
      a.ok(nodes.total / hits <= 7, `${type}: ${(nodes.total / hits).toFixed(1)} nós por golpe`);
    }
  },
);

const BURST: SoundName[] = [
  ...(["hit_flesh", "boom", "swing", "zap", "hit_armor"] as const),
  ...(["thunder", "parry", "block", "flame", "crit"] as const),
];

check(
  273,
  "limite de vozes: rajada de 60 sons respeita o teto geral e o teto por som; repetição no mesmo instante toca uma vez",
  async (a, { g }) => {
    const { sound } = g;
    await readySound(a, g);
    // Sixty plays over ten names ask for each sound six times. `last` is cleared before each one
    // because the rule against repeats in the same instant would otherwise refuse some, and the
    // voice limits would not be put to the test.
    for (let i = 0; i < 60; i++) {
      sound.last.clear();
      sound.play(BURST[i % BURST.length] ?? "swing", { pri: 2 });
    }
    sound.reap(sound.ctx?.currentTime ?? 0);
    a.ok(sound.voices.length <= sound.maxVoices, `${sound.voices.length} vozes de ${sound.maxVoices}`);
    for (const name of BURST) {
      const count = sound.voices.filter((voice) => voice.name === name).length;
      // A sound that sets no `max` of its own is held to 3 voices.
      a.ok(count <= (SOUNDS[name]?.max ?? 3), `${name}: ${count} vozes`);
    }
    // Cleared once only: the second play must find the trace of the first and be refused.
    sound.last.clear();
    a.ok(sound.play("hit_flesh"), "o primeiro toca");
    a.ok(!sound.play("hit_flesh"), "o segundo, no mesmo instante, não");
    sound.enabled = false;
    a.ok(!sound.play("swing"), "som desligado");
    sound.enabled = true;
    swap(sound, "lite", true);
    a.eq(sound.maxVoices, 10, "celular: 10 vozes");
  },
);

check(
  274,
  "posição: longe não toca, perto toca, do lado sai no pan; ambiente reage a água, fogo e noite",
  async (a, d) => {
    const { g } = d;
    const { sound, world } = g;
    const { music } = sound;
    await readySound(a, g);
    // The listener does not follow the hero by itself here, so this is called again after each
    // move.
    const here = () => sound.listen(g.pos, g.camera, world);
    const beside = (metres: number) => {
      // Without the clearing, the plays at 2 and 20 metres could be refused as repeats, whatever
      // their distance.
      sound.last.clear();
      return sound.play("hit_flesh", { at: { x: g.pos.x + metres, z: g.pos.z } });
    };
    here();
    a.ok(!beside(80), "a 80 m não toca");
    const near = beside(2);
    // If the near sound did not play, its loudness counts as 0, so the comparison below fails
    // instead of passing by chance.
    const loud = near?.g.gain.value ?? 0;
    const away = beside(20);
    a.ok(near && away, "a 2 m e a 20 m toca");
    a.lt(away?.g.gain.value ?? 1, loud, "mais longe, mais baixo");

    // The hero is moved and the clock set before the listener is refreshed, and the music is
    // updated last, since it works from all three. Night is derived from the time: 0.5 is day,
    // 0.95 is past 0.78 and so night.
    const listenAt = (x: number, z: number, time: number) => {
      d.tp(x, z);
      d.time(time);
      here();
      music.nearT = 0;
      music.update(0.3, { area: world.areaAt(x, z), night: time > 0.78, combat: false, enabled: true });
    };
    const shore = lakeShore(world);
    a.ok(shore, "margem do lago");
    if (shore) listenAt(shore.x, shore.z, 0.5);
    a.gt(music.waterNear, 0.2, "água perto");
    const fire = world.fires.find(({ x }) => Math.abs(x) < 600);
    a.ok(fire, "fogo no vale");
    if (fire) listenAt(fire.x + 2, fire.z + 1, 0.95);
    a.gt(music.fireNear, 0.3, "fogo perto");
    // Comes after both visits, by day at the lake and by night at a fire, because all four loops
    // must have been created by then.
    for (const loop of ["wind", "water", "fire", "insects"] as const) a.ok(music.amb[loop], `ambiente: ${loop}`);

    const { played } = sound.stats;
    // Ambient calls are left to chance, so the update runs 80 times with its timer at zero and one
    // bird is enough.
    for (let i = 0; i < 80; i++) {
      sound.last.clear();
      music.ambT = 0;
      music.update(0.3, { area: "forest", night: false, combat: false, enabled: true });
    }
    a.ok(soundsSince(g, played).includes("bird"), "pássaros de dia na floresta");
    d.time(0.5);
  },
);

check(
  275,
  "eventos: passos pelo chão, coleta, pesca, magia, morte de monstro e interface tocam o som certo",
  async (a, d) => {
    const { g } = d;
    const { world } = g;
    await readySound(a, g);
    d.god();
    // Runs one action from silence and requires every expected name among the sounds that
    // followed. Other sounds are tolerated. The `await` lets `what` be synchronous or not.
    const hear = async (what: () => unknown, ...expected: SoundName[]): Promise<void> => {
      silence(g.sound);
      const { played } = g.sound.stats;
      await what();
      const heard = soundsSince(g, played);
      for (const name of expected) a.ok(heard.includes(name), `${name} (${[...new Set(heard)].join(", ")})`);
    };
    const { town } = AREAS;
    d.tp(town.x - 3, town.z);
    d.clearArea(15);
    await hear(async () => {
      g.input.jx = 1;
      await playInRealTime(d, 1);
      // The stick is released before the check moves on, or the hero would keep walking through
      // the steps below.
      g.input.jx = 0;
    }, "step_stone");
    a.eq(world.groundKind?.(town.x, town.z), "stone", "chão da vila");
    a.eq(world.groundKind?.(3000, 0), "snow", "chão dos picos");
    a.ok(["mud", "dirt"].includes(world.groundKind?.(1600, 0) ?? ""), "chão do pântano");

    d.skills({ lenhador: 100, mineracao: 100, pesca: 100 });
    const work = async (kind: string, material: string, sound: SoundName) => {
      // A node without `mat` matches on its kind alone, because the wanted material fills the gap;
      // one that names another material is passed over.
      const node = d.nearestNode((each) => each.kind === kind && (each.mat ?? material) === material);
      a.ok(node, `${kind} no vale`);
      if (!node) return;
      d.goToNode(node);
      d.clearArea(20);
      await hear(async () => {
        d.interact();
        await playInRealTime(d, 2);
      }, sound);
      // Stops the gathering, so its sounds do not run into the next step.
      g.cancelAction();
    };
    await work("tree", "pinho", "chop");
    await work("rock", "ferro", "mine");

    a.ok(standAtShore(d), "margem do lago");
    await hear(() => a.eq(d.interact()?.kind, "water", "pescar"), "cast_line");
    g.cancelAction();

    openField(d, 40);
    d.skill("magia", 100);
    d.stats({ int: 100 });
    d.learn("all");
    d.reagents();
    d.full();
    const troll = target(d, "troll", 6, 9999);
    const cast = () =>
      d.withRng("lucky", () => {
        g.castSpell("raio");
        return playInRealTime(d, 2);
      });
    await hear(cast, "cast", "thunder");
    // With 1 hit point left, the blow of 50 is sure to be the killing one, which brings the sounds
    // of the fall.
    troll.hp = 1;
    await hear(() => troll.takeDamage(50, g.me), "fall", "growl");
    a.ok(!troll.alive, "o troll morreu");

    // The panel must be closed first, so that opening it is a real change and not a repeat.
    g.ui.closePanel();
    await hear(() => g.ui.openPanel("inv"), "bag");
    g.ui.closePanel();
    d.give("adaga");
    await hear(() => g.equipItem(g.state.inv.findIndex((stack) => stack.id === "adaga")), "equip");
    d.god(false);
  },
);

const MOVES = ["golpe_duplo", "esmagador", "redemoinho", "impacto", "sequencia", "corte_cruzado"];

check(
  276,
  "efeitos visuais: golpes e magias reaproveitam malhas e materiais (pool) e o impacto no baixo não passa do custo antigo",
  async (a, d) => {
    const { g } = d;
    const { fx, pos } = g;
    // Fires every effect, steps through 0.6 s with real frames in between so that the meshes are
    // drawn, then jumps 9 s ahead to let them expire and return to their pools.
    const volley = async () => {
      for (const move of MOVES) fx.specialFx(move, pos, 0);
      fx.explode(pos.x + 3, pos.y, pos.z);
      fx.burstFx(pos.x - 3, pos.y + 1, pos.z, 0x9ad8ff);
      for (let i = 0; i < 6; i++) {
        d.step(0.1);
        await waitFrames(1);
      }
      d.step(9);
      await waitFrames(2);
    };
    const memory = () => window.__tessmar?.renderer.info.memory.geometries ?? 0;
    const pools = () => [fx.pool.slash.length, fx.pool.flare.length, fx.pool.shock.length].join();
    // Two volleys warm the pools up before the sizes are noted; the third must then find all it
    // needs and create nothing.
    await volley();
    await volley();
    const [before, geometries] = [pools(), memory()];
    await volley();
    a.eq(pools(), before, "a segunda salva só reaproveita");
    a.ok(fx.decals.length <= 14 && fx.decals.length + fx.pool.decal.length <= 15, "marcas no chão");
    a.ok(memory() <= geometries, `geometrias: ${geometries} → ${memory()}`);

    const known = fx.projectiles.length;
    // The two shots differ in size but must share one geometry, so size cannot be built into the
    // geometry.
    for (const size of [0.35, 0.2])
      fx.projectile({
        from: { x: pos.x, y: pos.y + 1.7, z: pos.z },
        to: { x: pos.x + 5, y: pos.y + 1, z: pos.z },
        ...{ speed: 30, color: 0xff6a1a, trail: 0xff6a1a, size },
      });
    const [first, second] = fx.projectiles.slice(known).map((shot) => shot.mesh as Mesh<Mesh["geometry"], Material>);
    a.ok(
      first && second && first.geometry === second.geometry && first.material === second.material,
      "bolas da mesma cor dividem malha e material",
    );
    d.step(1);

    // Fixing `mul` makes the particle counts independent of the value the game had set.
    swap(fx, "mul", 1);
    let spawned = 0;
    // Both particle pools feed the same counter, which is reset before each impact.
    for (const pool of [fx.add, fx.norm]) {
      const spawn = pool.spawn;
      swap(pool, "spawn", function (this: typeof pool) {
        spawned++;
        return spawn.call(this);
      });
    }
    for (const material of ["flesh", "armor", "bone", "stone", "magic"])
      for (const crit of [false, true]) {
        spawned = 0;
        fx.impact?.(pos.x, pos.y + 1, pos.z, material, { crit, dir: { x: 1, z: 0 } });
        // Zero also fails, since an impact that shows nothing is as wrong as one over its budget
        // of 12, or 28 for a critical hit.
        const few = spawned > 0 && spawned <= (crit ? 28 : 12);
        a.ok(few, `${material}${crit ? " crítico" : ""}: ${spawned} partículas`);
      }
  },
  { draws: true },
);

check(306, "trilha leve no celular: eco sem ConvolverNode e camada de combate com metade das notas", (a) => {
  // An offline context lets the audio graph be built without a sound device. It is never rendered,
  // so nothing is heard.
  const ctx = new OfflineAudioContext(2, 44100, 44100);
  const player = (lite: boolean) => {
    const engine: MusicEngine = { ctx, lite, mix: ctx.destination, master: null, ambBus: ctx.createGain() };
    const music = new Music(engine);
    music.init();
    music.switchTheme("meadow", 0);
    let notes = 0;
    const { ostinato } = music;
    // Replaced on this one instance, after the theme is set and just before the bar, so the count
    // covers what `combatBar` asks for.
    music.ostinato = function (...args: Parameters<typeof ostinato>) {
      notes++;
      return ostinato.apply(this, args);
    };
    music.combatBar(0, 0.5, 0);
    return { music, notes };
  };
  const phone = player(true);
  a.ok(phone.music.lite && !(phone.music.rev instanceof ConvolverNode), "celular: eco sem convolução");
  a.eq(phone.notes, 4, "celular: metade das notas");
  const desktop = player(false);
  // With a touch screen as main pointer the music is always light.
  if (desktop.music.lite) {
    a.ok(true, "pulado (tela de toque)");
    return;
  }
  a.ok(desktop.music.rev instanceof ConvolverNode, "PC: eco por convolução");
  a.eq(desktop.notes, 8, "PC: todas as notas");
});
