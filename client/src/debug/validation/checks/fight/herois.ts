/*
 * Checks characters built from model files: that people get them, that looks and equipment put the
 * right meshes in place, and that a state plays the right clip. Some checks pose a lone model
 * through `animate`, which tests the mapping from state to clip without the game; others drive the
 * hero by input and actions, which tests that the game sets those states. Meshes, bones and held
 * things are looked up through the model again after a change of equipment, because that can
 * rebuild the body. The state passed to `animate` is separate from the memory kept with the model,
 * so earlier calls influence later clips.
 */
import {
  type BufferGeometry,
  type Material,
  type MeshStandardMaterial,
  type Object3D,
  type SkinnedMesh,
  Vector3,
} from "three";
import { HAIR_STYLES, heroOpts, SKIN_TONES } from "../../../../game/rules/appearance";
import type { Look } from "../../../../game/types";
import { newAnimState } from "../../../../models/anim-state";
import { animate, makeHumanoid, setHeld } from "../../../../models/models";
import { memoryOf } from "../../../../models/rig/animate-rig";
import { makeRigHuman, OWN_PROPORTIONS, rigLib, rigOptsFrom, rigReady } from "../../../../models/rig/rig";
import type { RigHuman } from "../../../../models/rig/types";
import type { AnimState, Model, ModelOpts } from "../../../../models/types";
import { eachMesh } from "../../../../render/geometry/meshes";
import type { DebugApi, ValidationAssert } from "../../../types";
import { bareNet, dropRemotes, meet } from "../../fixtures/fake-net";
import { openField, target } from "../../fixtures/field";
import { clipName, hasCharacterAnims, heldOnRoot, visibleSkinParts } from "../../fixtures/models";
import { ownPet } from "../../fixtures/pets";
import { checksOf } from "../../registry";
import { onEnd, swap } from "../../undo";

/** People from model files: what they look like, what they hold, and which clip they play when. */
const check = checksOf("rig");

const rightHand = ({ parts }: Model) => parts["handR"];

check(222, "herói, NPCs, jogador remoto e zumbi usam o personagem animado; fallback procedural", async (a, d) => {
  if (!(await hasCharacterAnims())) return a.ok(true, "sem assets de personagens (pulado)");
  const { g } = d;
  a.ok(rigReady(), "rig carregado");
  a.ok(g.model.rig, "herói animado");
  a.ok(g.npcs.length && g.npcs.every(({ model }) => model.rig), "todos os NPCs animados");
  bareNet(g);
  // Registered before the remote player is made, so he is cleared away even if the check stops
  // halfway.
  onEnd(() => dropRemotes(g));
  const other = { id: 998, name: "Outro", color: "#33aa66", skin: "#e0ac7e", hp: 50, mhp: 50, n: "b" };
  a.ok(meet(g, other, 2).model.rig, "jogador remoto animado");
  openField(d);
  const { model } = d.spawn("zumbi", 4, { passive: true });
  a.ok(model.rig && model.sub === "zombie", "zumbi animado");
  // Asks for the body made in code although the model files are there, to keep that path working.
  const plain = makeHumanoid({ kind: "human", procedural: true });
  a.ok(!plain.rig, "o.procedural força o modelo procedural");
  a.ok(rightHand(plain), "procedural tem mão");
  // Only the basic fields of a state are given here. The line below is reached if `animate` gets
  // by without throwing.
  animate(plain, { moving: true, speedK: 1, attack: -1, dead: 0 }, 0.05);
  a.ok(true, "procedural anima sem erro");
});

check(
  225,
  "trabalho no jogo: minerar (faísca no impacto), desmontar → minerar, pescar (linha) e forjar",
  async (a, d) => {
    const { g } = d;
    if (!(await hasCharacterAnims()) || !g.model.inner?.actions["Mining_Loop"])
      return a.ok(true, "pulado (sem anims_trabalho.glb)");
    const clip = (): string => clipName(g.model) ?? "";
    d.god();
    d.skills({ mineracao: 100, pesca: 100, ferraria: 100 });
    d.give("picareta");
    d.give("vara");
    const node = d.nearestNode(({ kind, mat }) => kind === "rock" && mat === "ferro");
    a.ok(node, "pedra de ferro");
    if (!node) return;
    const goMining = (): void => {
      // The hero goes to the rock first; creatures are cleared when he is there, so none disturbs
      // the work, and the interaction starts last.
      d.goToNode(node);
      d.clearArea(20);
      d.interact();
    };
    goMining();
    a.ok(g.action, "começou a minerar");
    d.step(0.4);
    a.eq(clip(), "Mining_Loop", "herói minerando");
    a.eq(g.model.weaponKind, "pickaxe", "picareta na mão");
    // Where the sparks appeared, as x and z. The height in between is left out, as the distance
    // below is measured on the ground.
    const sparks: [x: number, z: number][] = [];
    const { sparks: emit } = g.fx;
    // The wrapper records the place and passes the call on, so the sparks still appear. The
    // original was taken out beforehand, so the wrapper doesn't call itself.
    swap(g.fx, "sparks", function (this: typeof g.fx, ...call: Parameters<typeof emit>) {
      sparks.push([call[0], call[2]]);
      return emit.apply(this, call);
    });
    // Waits for a second shower of sparks: one alone could come from the start of the work and not
    // from the blows.
    await d.stepUntil(() => sparks.length > 1, 4);
    // Puts the original back at once, so the rest of the check no longer goes through the
    // recorder.
    g.fx.sparks = emit;
    a.ok(sparks.length > 1, `faíscas no impacto do clipe (${sparks.length})`);
    const [first] = sparks;
    // Within 2.2 of the hero, about the reach of arm and pickaxe. An empty list gives false here
    // instead of throwing.
    const near = !!first && Math.hypot(first[0] - g.pos.x, first[1] - g.pos.z) < 2.2;
    a.ok(near, "faísca no bico da picareta (perto do herói)");
    g.cancelAction();
    d.step(0.5);
    a.ok(clip() !== "Mining_Loop", "parou de minerar");

    // Mining is started from the saddle without getting off first; the game has to do that by
    // itself.
    g.mountPet(ownPet(d, "cavalo", 1.5));
    d.step(0.2);
    goMining();
    d.step(0.5);
    a.ok(!g.mount, "desmontou");
    a.eq(clip(), "Mining_Loop", "desmontou e minerou");
    g.cancelAction();
    d.step(0.3);
    d.give("lingote_ferro", 20);
    g.craft("r_adaga");
    d.step(0.2);
    // The tool lent for the work is kept in the model's memory and not in `held`, so it is read
    // there. Without a tool this is undefined.
    const tool = (): unknown => memoryOf(g.model).work.tool?.userData["kind"];
    a.eq(clip(), "Smith_Hammer_Loop", "martelando");
    a.eq(tool(), "hammer", "martelo na mão");
    // Long enough for the forging to end, after which both the hammer and its clip must be gone.
    d.step(2);
    a.ok(!tool() && clip() !== "Smith_Hammer_Loop", "terminou de martelar");
  },
);

check(
  226,
  "corpo com proporções próprias (Meshy): clipes só com rotações mantêm ombro, pescoço e quadril do corpo; os heróis atuais não mudam",
  (a) => {
    const lib = rigLib();
    if (!lib) return a.ok(true, "pulado");
    // Sorted and joined, so that two sets of clips compare as equal whatever their order.
    const names = (clips: object): string => Object.keys(clips).sort().join();
    a.eq(names(lib.clipsRot), names(lib.clips), "um clipe só-rotação para cada clipe");
    const tracks = lib.clipsRot["Idle_Loop"]?.tracks.map(({ name }) => name) ?? [];
    // A track is named after its bone and property. A position track would put a joint where the
    // original skeleton has it and so stretch a body of other proportions; just the pelvis needs
    // one, to rise and sink.
    const places = tracks.filter((name) => name.endsWith(".position"));
    a.eq(places.join(), "pelvis.position", "só o quadril mantém posição");
    a.ok(!tracks.some((name) => name.endsWith(".scale")), "sem escala");
    const own = ["base_female_mpfb", "base_male_mpfb"].every((base) => OWN_PROPORTIONS.has(base));
    a.ok(own, "as bases do MPFB (padrão) usam os clipes só-rotação");
    // The same body twice, the first with rotation clips only and the second with the full ones.
    const [mine, theirs] = [true, false].map((ownProportions) => makeRigHuman({ sex: "female", ownProportions }));
    // The women of the town come from a file of their own.
    if (!mine || !theirs) return a.ok(true, "sem o corpo feminino da vila (pulado)");
    // Copied before the clip starts, since the mixer writes into the bone's own position.
    const shoulder = mine.bones["upperarm_l"]!.position.clone();
    for (const body of [mine, theirs]) {
      body.play("Walk_Loop");
      body.mixer.update(0.4);
    }
    // Measures in the bone's parent space, so a swinging body doesn't count: the distance is zero
    // unless the clip itself moves the joint.
    const moved = (body: typeof mine): number => body.bones["upperarm_l"]!.position.distanceTo(shoulder);
    a.lt(moved(mine), 0.0001, "proporções próprias: o ombro fica onde o corpo pôs");
    a.gt(moved(theirs), 0.01, "herói atual: continua como antes (o clipe completo ajusta o ombro)");
  },
);

/**
 * Clips that must exist even if no pose below shows them, tested by name at the end of the check.
 */
const CLIPS = [
  ...["Idle_Loop", "Sword_Idle", "Idle_Shield_Loop", "Walk_Loop", "Jog_Fwd_Loop", "Sprint_Loop", "Punch_Jab"],
  ...["Punch_Cross", "Sword_Regular_A", "Sword_Regular_B", "Sword_Regular_C", "OverhandThrow", "Spell_Simple_Shoot"],
  ...["TreeChopping_Loop", "Mining_Loop", "Dig_Loop", "Fishing_Cast", "Fishing_Idle_Loop", "Gather_Herb_Loop"],
  ...["Skinning_Loop", "Smith_Hammer_Loop", "Cook_Stir_Loop", "Ride_Idle", "Ride_Walk", "Ride_Gallop"],
  ...["Spell_Simple_Idle_Loop", "Death01", "Zombie_Idle_Loop", "Zombie_Walk_Fwd_Loop", "Zombie_Scratch"],
];

/** What a body does, and the clip that shows it. */
type Pose = readonly [held: string | null, change: Partial<AnimState>, clip: string, message: string];

/**
 * With one weapon in hand the speed decides: a factor of 0.5 walks, 1 jogs and 1.6 sprints.
 */
const MOVING: readonly Pose[] = [
  [null, {}, "Idle_Loop", "parado sem arma"],
  ["sword", {}, "Sword_Idle", "parado com espada"],
  ["sword", { moving: true, speedK: 0.5 }, "Walk_Loop", "andando"],
  ["sword", { moving: true, speedK: 1 }, "Jog_Fwd_Loop", "trote"],
  ["sword", { moving: true, speedK: 1.6 }, "Sprint_Loop", "corrida"],
];

/**
 * The rod has to stay last: the check carries on from its cast and keeps fishing until the waiting
 * clip comes.
 */
const WORKING: readonly Pose[] = [
  ["bow", {}, "Idle_Loop", "arco não usa pose de espada"],
  [null, { cast: 0.5 }, "Spell_Simple_Shoot", "magia"],
  ["axe", { gather: true }, "TreeChopping_Loop", "cortar árvore"],
  ["pickaxe", { gather: true }, "Mining_Loop", "minerar (remoto: pela picareta)"],
  ["rod", { gather: true }, "Fishing_Cast", "pescar: lança a linha"],
];

/**
 * Death comes last, as this model isn't posed again afterwards.
 */
const RESTING: readonly Pose[] = [
  ["sword", { mounted: true }, "Ride_Idle", "montado"],
  ["sword", { mounted: true, moving: true }, "Ride_Walk", "montado andando"],
  ["sword", { mounted: true, moving: true, gallop: true }, "Ride_Gallop", "montado a galope"],
  ["sword", { dead: 0.5 }, "Death01", "morte"],
];

/** The hero himself, from one thing that he does to the next. */
async function playsInGame(a: ValidationAssert, d: DebugApi): Promise<void> {
  const { g } = d;
  const clip = (): string => clipName(g.model) ?? "";
  openField(d);
  d.god();
  d.step(0.3);
  // The hero's stance depends on his starting equipment, so the expected clip is chosen from what
  // he really carries.
  const shield = !!g.state.equip.shield;
  const stance = shield ? "Idle_Shield_Loop" : "Sword_Idle";
  a.eq(clip(), stance, `herói com espada${shield ? " e escudo" : ""} parado`);
  g.input.jx = 1;
  d.step(0.4);
  // Which of the three gaits he uses depends on his speed, so any of them will do here.
  a.ok(/^(Jog_Fwd|Walk|Sprint)_Loop$/.test(clip()), `herói andando (${clip()})`);
  g.input.jx = 0;
  d.step(0.4);

  const bear = target(d, "urso_pardo", 1.6, 999);
  g.input.attack = true;
  // The button is held until the blow starts and then let go, so one blow is played and not a
  // series.
  await d.stepUntil(() => g.anim.attack >= 0, 3);
  // One more tick, in which the body picks the clip for the blow that has just begun.
  d.step(0.05);
  g.input.attack = false;
  a.ok(clip().startsWith("Sword_Regular_"), `herói golpeando (${clip()})`);
  // The blow and the half second below must be over before the spell, or its clip could still be
  // showing.
  await d.stepUntil(() => g.anim.attack < 0, 3);
  d.remove(bear);
  d.step(0.6);

  d.learn("curar");
  d.reagents(3);
  d.skill("magia", 100);
  d.full();
  g.castSpell("curar");
  d.step(0.05);
  a.eq(clip(), "Spell_Simple_Shoot", "herói conjurando");
  // Lets the spell finish, so that the mount is tested from a calm pose.
  await d.stepUntil(() => !g.cast, 4);
  d.step(0.5);

  const horse = ownPet(d, "cavalo", 1.5);
  g.mountPet(horse);
  d.step(0.1);
  a.eq(clip(), "Ride_Idle", "herói montado");
  g.dismount();
  // God mode goes off just before the blow, which could not kill him otherwise.
  d.god(false);
  g.damagePlayer(9999);
  d.step(0.2);
  a.eq(clip(), "Death01", "herói morrendo");

  // The hero is dead by now, so a new one takes his place for the zombie's part.
  d.newChar("guerreiro");
  openField(d);
  const zombie = d.spawn("zumbi", 5, { passive: true });
  if (!zombie.model.rig) return a.ok(true, "zumbi sem personagem animado (pulado)");
  d.step(0.2);
  a.eq(clipName(zombie.model), "Zombie_Idle_Loop", "zumbi parado");
  // Gives the zombie a goal 12 away and a time far longer than the 0.3 s watched, so it can
  // neither arrive nor change its mind.
  zombie.wander = { x: zombie.pos.x + 12, z: zombie.pos.z };
  zombie.wanderT = 99;
  d.step(0.3);
  a.eq(clipName(zombie.model), "Zombie_Walk_Fwd_Loop", "zumbi andando");
}

check(227, "estado → clipe: parado, arma, andar/correr, golpes, magia, coleta, montado e morte", async (a, d) => {
  if (!(await hasCharacterAnims())) return a.ok(true, "pulado");
  const look: ModelOpts = { kind: "human", cloth: 0x335577, skin: 0xd9a477 };
  let model = makeHumanoid(look);
  // While townspeople are made in code, a hero answers for them.
  if (!model.rig) model = makeHumanoid({ ...look, hero: true });
  a.ok(model.rig, "adaptador");
  // Each call starts from a fresh state and moves time on by 0.05 s. Only what the model
  // remembers, such as the clip or the last blow, lasts from one call to the next.
  const probe = (change: Partial<AnimState> = {}): string => {
    animate(model, newAnimState({ attackDur: 0.5, speedK: 1, ...change }), 0.05);
    return clipName(model) ?? "";
  };
  // A neutral frame comes first, so the attack that follows counts as a new blow and not as the
  // last one going on.
  const swing = (): string => {
    probe();
    return probe({ attack: 0 });
  };
  // The poses run on the same model in the order given, so each is also a change from the one
  // before.
  const all = (poses: readonly Pose[]): void => {
    for (const [held, change, clip, message] of poses) {
      setHeld(model, held);
      a.eq(probe(change), clip, message);
    }
  };
  all(MOVING);
  // Two blows in a row, as the second must choose another clip than the first.
  const [first, second] = [swing(), swing()];
  a.ok(first.startsWith("Sword_Regular_"), `golpe de espada (${first})`);
  a.ok(second.startsWith("Sword_Regular_") && second !== first, `golpes de espada alternam (combo: ${second})`);
  // No neutral frame lies between, so this is the second blow further on and must keep its clip.
  a.eq(probe({ attack: 0.3 }), second, "golpe continua até acabar");
  setHeld(model, null);
  a.ok(swing().startsWith("Punch_"), "soco sem arma");

  setHeld(model, "knuckle");
  // The left piece is the second in `held`. It is looked up anew at each call, so the same test
  // serves after the rebuild.
  const onLeft = (): boolean => model.held[1]?.parent === model.parts["handL"];
  const bothFists = model.held.length === 2 && model.held[0]?.parent === rightHand(model) && onLeft();
  // `weaponKind` stays empty, so that knuckles move like bare fists.
  a.ok(bothFists && !model.weaponKind, "soqueira: uma em cada punho (mão livre)");
  a.ok(swing().startsWith("Punch_"), "soqueira: golpe de soco");
  a.eq(probe(), "Idle_Loop", "soqueira: parado de mão livre");
  model.rebuild();
  a.ok(onLeft(), "soqueira: a esquerda volta à mão esquerda ao reconstruir o boneco");
  setHeld(model, "bow");
  a.eq(swing(), "Spell_Simple_Shoot", "arco: corpo do disparo, braços por IK (rig arcoPose)");
  all(WORKING);
  // 40 calls of 0.05 s make 2 s, which takes the cast to its end.
  for (let i = 0; i < 40; i++) probe({ gather: true });
  a.eq(clipName(model), "Fishing_Idle_Loop", "pescar: espera com a vara");
  setHeld(model, "pickaxe");
  // The named work wins over the held tool: with a pickaxe in hand and no `work` the mining clip
  // would play.
  a.eq(probe({ gather: true, work: "dig", workDur: 4 }), "Dig_Loop", "cavar tesouro");
  setHeld(model, null);
  a.eq(probe({ gather: true, work: "herb" }), "Gather_Herb_Loop", "colher erva");

  setHeld(model, "sword");
  // The sword itself is kept, so its visibility can be followed while a borrowed tool takes its
  // place.
  const [sword] = model.held;
  const tool = (): unknown => memoryOf(model).work.tool?.userData["kind"];
  a.eq(probe({ craftT: 1, craftKind: "skin" }), "Skinning_Loop", "esfolar");
  a.ok(tool() === "dagger" && !sword?.visible, "esfolar: faca na mão, espada guardada");
  a.eq(probe({ craftT: 1, craftKind: "smith" }), "Smith_Hammer_Loop", "forjar");
  a.eq(tool(), "hammer", "forjar: martelo na mão");
  a.eq(probe({ craftT: 1, craftKind: "cook" }), "Cook_Stir_Loop", "cozinhar");
  // A state without work is enough to end it: the tool has to go and the sword to come back within
  // this one call.
  a.eq(probe(), "Sword_Idle", "fim do trabalho");
  a.ok(!tool() && sword?.visible, "fim do trabalho: espada de volta, ferramenta emprestada some");
  all(RESTING);
  for (const clip of CLIPS) a.ok(model.inner?.actions[clip], `clipe ${clip} existe`);

  await playsInGame(a, d);
});

/**
 * Scratch vectors that avoid a new one for each point. The first holds the origin used by default,
 * the second an offset set by the caller.
 */
const _a = new Vector3();
const _b = new Vector3();

/**
 * Gives the world place of a point in the object's own space, by default its origin. The point is
 * copied because `localToWorld` writes into its argument, which here is a shared vector. A missing
 * object gives NaN in x, so distances to it fail.
 */
const placeOf = (object: Object3D | undefined, point = _a.set(0, 0, 0)): Vector3 =>
  object ? object.localToWorld(point.clone()) : new Vector3(Number.NaN);
/**
 * Column 0 is the object's x axis and column 1 its y axis, in world directions. Normalising takes
 * out the model's scale.
 */
const axisOf = (object: Object3D, axis: 0 | 1): Vector3 =>
  new Vector3().setFromMatrixColumn(object.matrixWorld, axis).normalize();
/**
 * In degrees: a right angle of 1.5708 rad times 57.3 gives 90.0.
 */
const angle = (one: Vector3, other: Vector3): number => 57.3 * one.angleTo(other);

/** How far a point lies from the line on which a handle is modelled. */
function fromHandle(handle: Object3D, point: Vector3): number {
  // The handle runs along the object's y axis. Taking away the part of the way that lies along it
  // leaves the part across: (0.03, 0.4, 0.04) beside an upright handle becomes (0.03, 0, 0.04),
  // which is 0.05 long.
  const along = axisOf(handle, 1);
  const way = point.clone().sub(placeOf(handle));
  return way.addScaledVector(along, -way.dot(along)).length();
}

/** A hero in the scene who holds something, and how to let him do something. */
function heroWith(weapon: string) {
  const model = makeHumanoid({ kind: "human", hero: true, sex: "male" });
  // Seen or not, the player's own body moves in every frame.
  model.hero = true;
  // Put in the scene and taken out at the end of the check, however that ends.
  window.__tessmar.scene.add(model.root);
  onEnd(() => model.root.removeFromParent());
  setHeld(model, weapon);
  const body = model.inner as RigHuman | undefined;
  // One state for the whole life of this hero. Unlike a fresh state for each call, a change given
  // to `step` stays in force until another replaces it.
  const state = newAnimState();
  const step = (dt: number, change: Partial<AnimState> = {}): void => {
    // The matrices are refreshed right after the pose, so positions can be read without drawing a
    // frame.
    animate(model, Object.assign(state, change), dt);
    model.root.updateMatrixWorld(true);
  };
  /** Shows a moment of the clip that plays. */
  const at = (part: number): void => {
    // Sets the time as a share of the clip's length, then takes a tiny step, just enough for the
    // pose at that moment to reach the bones.
    if (body?.cur) body.cur.time = part * body.cur.getClip().duration;
    step(0.0001);
  };
  return { model, body, step, at, item: model.held[0]! };
}

check(
  228,
  "pegada do MPFB: punho fechado no túnel, gume à frente no golpe, esquerda no cabo da picareta, arco vertical na puxada",
  async (a) => {
    if (!(await hasCharacterAnims())) return a.ok(true, "pulado");
    const sword = heroWith("sword");
    if (!sword.body?.own) return a.ok(true, "pulado (herói antigo)");
    // Half a second in frames of 1/30 s, for the body to settle into its stance and grip.
    for (let i = 0; i < 15; i++) sword.step(1 / 30);
    const tip = fromHandle(sword.item, placeOf(sword.body.bones["middle_03_r"]));
    a.lt(tip, 0.05, "espada: ponta do dedo médio a menos de 5 cm do cabo (punho fechado)");

    // The clip is forced, because blows alternate and the samples below must come from a known
    // one.
    sword.step(1 / 30, { attack: 0, attackDur: 0.6, forceClip: "Sword_Regular_B" });
    // A few frames for the blow to take over from the stance before it is sampled.
    for (let i = 0; i < 3; i++) sword.step(1 / 30);
    sword.step(0, { attack: 0.1 });
    const samples = Array.from({ length: 61 }, (_, k) => {
      // 61 moments from start to end. The factor 0.999 stops just short of the end, where the clip
      // would finish or start over.
      sword.at((k / 60) * 0.999);
      // A point 0.6 up the blade, and the sword's x axis as the direction of its edge.
      return { point: placeOf(sword.item, _b.set(0, 0.6, 0)), edge: axisOf(sword.item, 0) };
    });
    // `slice(1)` shifts the index by one, so `samples[i]` is the moment before. The edge is the
    // one at the end of the move.
    const moves = samples.slice(1).map(({ point, edge }, i) => ({ edge, move: point.clone().sub(samples[i]!.point) }));
    const longest = Math.max(...moves.map(({ move }) => move.length()));
    // Only moves longer than half the longest count. While winding up or coming to rest, the blade
    // may point where it likes.
    const fast = moves.filter(({ move }) => move.length() > longest / 2);
    const sum = (of: (one: (typeof moves)[number]) => number): number =>
      fast.reduce((total, one) => total + of(one), 0);
    // An average of the cosine between edge and movement, weighted by distance. Edge first gives
    // 1, flat side first 0; a steady 60° would give 0.5 and fail, as 0.6 allows about 53°.
    const ratio = sum(({ edge, move }) => edge.dot(move)) / sum(({ move }) => move.length());
    a.gt(ratio, 0.6, `espada: o gume lidera o golpe (${ratio.toFixed(2)})`);

    const pick = heroWith("pickaxe");
    const { bones } = pick.body!;
    // One second of mining, with the progress of the work handed over frame by frame.
    for (let i = 0; i < 30; i++) pick.step(1 / 30, { gather: true, work: "mine", workDur: 1.5, workT: i / 30 });
    const seconds = pick.body!.cur!.getClip().duration;
    // Compares how far each wrist is from the handle at four moments. A left hand that slips off
    // would be further away than the right, whatever the pose.
    const apart = [0.1, 0.4, 0.63, 0.9].map((part) => {
      pick.at(part);
      const [left, right] = [bones["hand_l"], bones["hand_r"]].map((hand) => fromHandle(pick.item, placeOf(hand)));
      return Math.abs(left! - right!);
    });
    const most = Math.max(...apart);
    const far = `(${(100 * most).toFixed(1)} cm)`;
    a.lt(most, 0.035, `picareta: pulso esquerdo à mesma distância do cabo que o direito ${far}`);
    // The wrist's worst case is its greatest bend and the elbow's its smallest angle, so they
    // start from opposite ends.
    let [wrist, elbow] = [0, 180];
    for (let i = 0; i < 15; i++) {
      // `at` wants a share of the clip, so seconds are divided by its length: this walks from 0 to
      // 1.4 s in tenths.
      pick.at(i / 10 / seconds);
      for (const side of ["l", "r"]) {
        const [upper, lower, hand] = ["upperarm", "lowerarm", "hand"].map((name) => bones[`${name}_${side}`]!);
        const [shoulder, joint, end] = [upper, lower, hand].map((bone) => placeOf(bone)) as [Vector3, Vector3, Vector3];
        // The angle between the forearm and the hand's own y axis, 0 when the hand goes straight
        // on. `end` is copied because the next line still needs it.
        wrist = Math.max(wrist, angle(end.clone().sub(joint), axisOf(hand!, 1)));
        // The angle at the elbow between upper arm and forearm: 180° is a stretched arm. Both
        // points are changed in place here, so this has to come last.
        elbow = Math.min(elbow, angle(shoulder.sub(joint), end.sub(joint)));
      }
    }
    a.lt(wrist, 62, `picareta: pulso no máx. ${wrist.toFixed(0)}° do antebraço (repouso ~14°)`);
    a.gt(elbow, 40, `picareta: cotovelo sem fechar demais (${elbow.toFixed(0)}°)`);
    pick.at(0.95 / seconds);
    // Measured in the hero's own space, where z is forward and y is height, so it doesn't matter
    // where he stands.
    const point = pick.model.root.worldToLocal(placeOf(pick.item, _b.set(0.3, 0.7, 0)));
    const where = `(y ${point.y.toFixed(2)}, z ${point.z.toFixed(2)})`;
    a.ok(point.z > 0.6 && point.y < 0.75, `picareta: no impacto o bico desce à frente ${where}`);

    const bow = heroWith("bow");
    bow.step(1 / 30, { attack: 0, attackDur: 0.6 });
    // Sets the draw at a tenth of the blow without letting time pass, then shows the body's clip
    // at 0.4.
    bow.step(0, { attack: 0.1 });
    bow.at(0.4);
    // The height of a unit vector along the bow: 1 is upright, and 0.9 allows a lean of about 26°.
    const upright = axisOf(bow.item, 1).y;
    a.gt(upright, 0.9, `arco vertical na puxada (${upright.toFixed(2)})`);
    const head = placeOf(bow.body!.bones["Head"]);
    a.lt(placeOf(bow.body!.bones["hand_r"]).distanceTo(head), 0.3, "mão da corda junto do rosto");
  },
);

/**
 * Pieces put on one after another over the same hero. A second name is the metal, which colours
 * the piece.
 */
const ARMOUR: readonly (readonly [piece: string, mat?: string])[] = [
  ...([["elmo"], ["cota_malha"], ["elmo", "ouro"], ["cota_malha", "valorita"]] as const),
  ...([["capuz_couro"], ["gibao_couro"], ["peitoral"]] as const),
];

check(
  229,
  "equipar/desequipar arma, escudo, elmo e peitoral: sem erro e itens presos às mãos após rebuild",
  async (a, d) => {
    if (!(await hasCharacterAnims())) return a.ok(true, "pulado");
    const { g } = d;
    // Asks `g.model` anew at each call, because equipment can replace what the hands hold.
    const held = () => g.model.held;
    const apart = (): number => placeOf(held()[0]).distanceTo(placeOf(rightHand(g.model)));
    // Being near the hand isn't enough: the sword must hang on the hand of the present body, or it
    // would stay behind when that moves.
    const inHand = (): boolean => held().some(({ parent }) => parent === rightHand(g.model));
    d.unequipAll();
    a.eq(held().length, 0, "sem nada nas mãos");
    d.equip("espada_larga");
    a.eq(held().length, 1, "espada na mão");
    a.ok(inHand(), "espada no encaixe da mão direita");
    a.lt(apart(), 0.4, "espada junto da mão");
    d.equip("escudo_metal");
    a.eq(held().length, 2, "espada + escudo");
    a.ok(heldOnRoot(g.model), "presos ao personagem");
    for (const [piece, mat] of ARMOUR) {
      const name = mat ? `${piece}/${mat}` : piece;
      // Kept to see whether the body was replaced. That is demanded for coloured metal only; plain
      // pieces may keep the old one.
      const before = g.model.inner;
      d.equip(piece, mat ? { mat } : null);
      a.ok(heldOnRoot(g.model), `${name}: itens continuam presos`);
      a.eq(held().length, 2, `${name}: ainda segura 2 itens`);
      a.ok(inHand(), `${name}: espada na mão nova`);
      if (mat) a.ok(g.model.inner !== before, `${name}: metal colorido reconstrói o modelo`);
    }
    a.lt(apart(), 0.4, "espada junto da mão após vários rebuilds");
    // A rebuild with no change of equipment must hang the held things on the new body too.
    g.model.rebuild?.();
    a.ok(heldOnRoot(g.model), "rebuild manual preserva os itens");
    d.equip("arco");
    a.ok(held().length > 0 && heldOnRoot(g.model), "arco (duas mãos) preso");
    a.ok(!g.state.equip.shield, "escudo saiu ao pegar arma de duas mãos");
    d.unequipAll();
    a.eq(held().length, 0, "desequipar tudo limpa as mãos");
    d.step(0.2);
    a.eq(clipName(g.model), "Idle_Loop", "volta à pose sem arma");
  },
);

check(230, "fantasma e esconder-se trocam os materiais do personagem e voltam ao normal", async (a, d) => {
  if (!(await hasCharacterAnims())) return a.ok(true, "pulado");
  const { g } = d;
  // Materials as worn right now, read again after each change. Meshes marked `noGhost` keep their
  // own look, so they are left out.
  const worn = (): Material[] => {
    const found: Material[] = [];
    eachMesh(g.model.root, (mesh) => {
      if (!mesh.userData["noGhost"]) found.push(mesh.material as Material);
    });
    return found;
  };
  const [ghost, hidden] = g.ghostMats();
  // `every` is true when no mesh is found, so the last line of the check makes sure that there are
  // some.
  const only = (material: Material): boolean => worn().every((own) => own === material);
  const plain = (): boolean => !worn().some((own) => own === ghost || own === hidden);
  const before = worn().length;
  g.setHidden(true);
  a.ok(only(hidden), "escondido: material translúcido");
  // A new helmet rebuilds the body with ordinary materials, so the translucent one has to be put
  // on again.
  d.equip("elmo", { mat: "ouro" });
  a.ok(only(hidden), "continua escondido após trocar o elmo (rebuild)");
  g.setHidden(false, "quiet");
  a.ok(plain(), "revelado: materiais normais");
  // Starts the ghost part without the gilded helmet, so the next piece is a change made as a
  // ghost.
  d.unequipAll();
  g.setGhost(true, true);
  a.ok(only(ghost), "fantasma: material espectral");
  d.equip("cota_malha", { mat: "cobre" });
  a.ok(only(ghost), "fantasma continua após rebuild");
  g.setGhost(false, true);
  a.ok(plain(), "ressuscitado: materiais normais");
  a.ok(before && worn().length, "personagem tem malhas");
});

type Worn = SkinnedMesh<BufferGeometry, MeshStandardMaterial>;

/** All meshes of a body that are shown, under their own names or among the joined names of merged ones. */
function shownMeshes(model: Model): Worn[] {
  const found: Worn[] = [];
  eachMesh<Worn>(model.root, (mesh) => {
    // Held things such as a sword aren't skinned and drop out here, and so do hidden parts of the
    // body.
    if (mesh.isSkinnedMesh && mesh.visible) found.push(mesh);
  });
  return found;
}

/**
 * The key by which three.js tells apart materials with changed shaders. It shows which change a
 * material has without drawing it.
 */
const programOf = ({ material }: Worn): string => material.customProgramCacheKey();

check(
  231,
  "aparência: sexo, penteado, careca e barba montam o personagem certo (herói e jogador remoto)",
  async (a, d) => {
    if (!(await hasCharacterAnims())) return a.ok(true, "pulado");
    // Goes from a look to a body through the same options that a real hero gets.
    const made = (look: Partial<Look>, skin = "#e0ac7e") => makeHumanoid(heroOpts("#2f6fd6", skin, "Teste", look));
    const sexOf = ({ inner }: Model) => inner?.sex;
    const woman = made({ sex: "female", hair: "buns", hairColor: "#8a3a1a" });
    a.eq(sexOf(woman), "female", "personagem feminina");
    a.eq(sexOf(made({ sex: "male", hair: "short" })), "male", "personagem masculino");

    // Stops at the options for the body, so hair rules can be tested without building one.
    const options = (sex: Look["sex"], hair: string) => rigOptsFrom(heroOpts("#2f6fd6", "#e0ac7e", "T", { sex, hair }));
    a.eq(options("female", "buns").cabelo, "rabo", "coque antigo → Cabelo_rabo do MPFB");
    a.eq(options("male", "buzzed").cabelo, null, "raspado: sem malha");
    // Buzzed and bald both lack a hair mesh; painting the scalp is what tells them apart.
    a.eq(options("male", "buzzed").raspado, true, "raspado: pinta o couro cabeludo");
    a.eq(options("male", "bald").cabelo, null, "careca → sem cabelo");
    a.eq(options("male", "bald").raspado, false, "careca não pinta pelo");

    for (const sex of ["male", "female"] as const)
      for (const [hair] of HAIR_STYLES[sex]) {
        // These styles have no mesh of their own to look for.
        if (/^(buzzed|bald)/.test(hair)) continue;
        // Searches within the name, because a merged mesh bears the joined names of its parts.
        const there = shownMeshes(made({ sex, hair })).some(({ name }) => name.includes(`Cabelo_${hair}`));
        a.ok(there, `${sex === "male" ? "m" : "f"}: Cabelo_${hair} montado`);
      }

    const skinOf = (model: Model) => shownMeshes(model).find(({ name }) => name.includes("MpfbBody"))!;
    const [light, dark] = [0, 5].map(
      (tone) => skinOf(made({ sex: "male", hair: "short" }, SKIN_TONES[tone]![0])).material.color.r,
    ) as [number, number];
    a.gt(light, 3 * dark, `tom de pele tinge a textura (${light.toFixed(2)} × ${dark.toFixed(2)})`);
    const bald = { sex: "male", hair: "bald" } as const;
    // Stubble is drawn by the skin's shader and adds no mesh, so the key of the program is what
    // gives it away.
    a.eq(programOf(skinOf(made({ ...bald, beard: "rala" }))), "pelosMpfb", "barba rala: pelos no shader da pele");
    a.ok(programOf(skinOf(made({ ...bald, beard: false }))) !== "pelosMpfb", "careca sem barba: pele sem pelos");

    const long = { sex: "female", hair: "long" } as const;
    const dyed = shownMeshes(made(long)).some((mesh) => programOf(mesh) === "tingeRoupa");
    a.ok(dyed, "cor da roupa tinge a camisa");
    const fair = shownMeshes(made({ ...long, hairColor: "#d8b070" }));
    const brows = fair.filter(({ name }) => name.includes("Sobrancelha"));
    // Exactly one pair of brows may show: the pale one takes the hair's colour, and the dark one
    // of the body would lie over it.
    a.eq(brows.length, 1, "sobrancelha clara do pacote (tinge com o cabelo)");
    a.ok(!fair.some(({ name }) => /eyebrow/i.test(name)), "sobrancelha escura do corpo escondida");

    const parts = (look: Partial<Look>): number => visibleSkinParts(made(look));
    const short = { sex: "male", hair: "short", beard: false } as const;
    // The looks differ from one another by hair or beard alone, so a difference in the count of
    // parts comes from that piece.
    const [none, some, full, goatee] = [
      { ...bald, beard: false as const },
      short,
      { ...short, beard: "full" as const },
      { ...short, beard: "goatee" as const },
    ].map(parts) as [number, number, number, number];
    a.ok(none < some, `careca tem menos malhas que cabelo curto (${none} × ${some})`);
    a.ok(full > some, `barba acrescenta malha (${full} × ${some})`);
    a.ok(goatee > some, `cavanhaque acrescenta malha (${goatee} × ${some})`);
    // A beard in a woman's look is ignored, so both counts must be equal.
    a.eq(parts({ ...long, beard: "full" }), parts({ ...long, beard: false }), "mulher nunca recebe barba");
    a.gt(visibleSkinParts(woman), 0, "feminina tem malhas");

    const { g } = d;
    bareNet(g);
    onEnd(() => dropRemotes(g));
    const { x, z } = g.pos;
    const entry = { color: "#33aa66", skin: "#e0ac7e", z, r: 0, hp: 50, mhp: 50, n: "b" };
    const lyra = { sex: "female", hair: "buns", hairColor: "#b8925a" };
    // Hair and colour are nonsense, but the sex is valid and must survive when the rest is
    // replaced or dropped.
    const broken = { sex: "female", hair: "x".repeat(500), hairColor: "url(x)" };
    // Three players in one message: a full look, none at all and a broken one. The broken one must
    // not keep the others from being built.
    g.onNet({
      t: "states",
      list: [
        { ...entry, id: 997, name: "Lira", x: x + 2, lk: lyra },
        { ...entry, id: 996, name: "Velho", x: x + 3 },
        { ...entry, id: 995, name: "Hack", x: x + 4, lk: broken },
      ],
    });
    // One body is built in a frame.
    d.step(0.3);
    const other = (id: number): string | undefined => g.remotes.get(id)?.model.inner?.sex;
    a.eq(other(997), "female", "remoto com lk feminino");
    // Without a look the male body is the default.
    a.eq(other(996), "male", "remoto sem lk (cliente antigo) → masculino");
    a.eq(other(995), "female", "remoto com lk inválido não quebra");
  },
);

check(241, "reações: rolar, levar golpe, aparar, beber e saquear tocam o clipe e voltam à pose", async (a, d) => {
  if (!(await hasCharacterAnims())) return a.ok(true, "pulado");
  const { g } = d;
  const { anim } = g;
  openField(d);
  d.stats({ str: 100, dex: 60 });
  d.full();
  const clip = (): string => clipName(g.model) ?? "";
  // One short tick for the body to react, then the clip must already be there.
  const shows = (wanted: string, message: string): void => {
    d.step(0.05);
    a.eq(clip(), wanted, message);
  };
  // Waits up to 3 s for the stance to come back. The comparison after it reports the clip that is
  // stuck if it doesn't.
  const returns = async (wanted: string, from: string): Promise<void> => {
    await d.stepUntil(() => clip() === wanted, 3);
    a.eq(clip(), wanted, `${from}: volta para ${wanted} (está ${clip()})`);
  };
  d.step(0.3);
  a.eq(clip(), "Idle_Shield_Loop", "pose inicial (espada + escudo): guarda com escudo");
  g.dodge();
  shows("Roll", "rolamento → Roll");
  await returns("Idle_Shield_Loop", "Roll");

  d.step(1.3);
  g.damagePlayer(4);
  d.step(0.05);
  // A hit may show on the chest or the head, so either clip counts.
  a.ok(clip() === "Hit_Chest" || clip() === "Hit_Head", `golpe recebido → ${clip()}`);
  await returns("Idle_Shield_Loop", "golpe recebido");

  const bear = d.spawn("urso_pardo", 1.5, { passive: true });
  d.skill("defesa", 100);
  // Cleared first, so that a value above 0 can only come from the strike that follows.
  anim.block = 0;
  await d.withRng("lucky", () => g.creatureStrike(bear, g.me));
  a.gt(anim.block ?? 0, 0, "aparar marca o bloqueio");
  shows("Shield_OneShot", "aparar com escudo → Shield_OneShot");
  await returns("Idle_Shield_Loop", "aparar");
  d.remove(bear);

  g.unequip("shield");
  d.step(0.6);
  // Set by hand, as just the choice of clip is tested here: with the shield gone, the sword does
  // the blocking.
  anim.block = 0.5;
  shows("Sword_Block", "aparar sem escudo → Sword_Block");
  await returns("Sword_Idle", "bloqueio");
  d.unequipAll();
  d.step(0.3);
  a.eq(clip(), "Idle_Loop", "sem arma");

  // Little life and no cooldown, so that the potion isn't refused.
  g.state.hp = 20;
  g.potionCD = 0;
  d.give("pocao_vida");
  g.useItem(g.state.inv.findIndex(({ id }) => id === "pocao_vida"));
  a.gt(anim.drink ?? 0, 0, "poção marca beber");
  shows("Consume", "beber → Consume");
  await returns("Idle_Loop", "beber");

  const deer = d.spawn("cervo", 2, { passive: true });
  // Killed directly in the hero's name, which leaves a corpse. It is the newest one, so it is the
  // last in the list.
  deer.die(g.me);
  const corpse = g.corpses.at(-1);
  a.ok(corpse, "corpo");
  if (corpse) g.takeLoot(corpse, "all");
  a.gt(anim.loot ?? 0, 0, "saquear marca loot");
  shows("PickUp_Table", "saquear → PickUp_Table");
  await returns("Idle_Loop", "saquear");
  // The marks run down with time and must stop at exactly 0, since a value left above it would
  // keep the reaction going.
  d.step(1);
  a.eq(anim.drink, 0, "beber decaiu");
  a.eq(anim.loot, 0, "loot decaiu");
  a.eq(anim.block, 0, "bloqueio decaiu");
});
