/*
 * Registers checks on animals: how a rider sits and swings, how white variants are coloured, when
 * the saddle shows, and which clip goes with which state. The checks set a situation up in the
 * running game, let time pass with `d.step`, then read world positions of bones, materials or the
 * name of the current clip. `mounted` and `backHome` open and close the two checks on riding
 * poses, while `letGo` is also used alone to see the saddle disappear. Where a model or clip was
 * not loaded, a check passes with a "pulado" message instead of failing. The world pose is only
 * meaningful after a step, so measurements follow one.
 */
import { CanvasTexture, MathUtils, type Mesh, type MeshStandardMaterial, type Object3D, Vector3 } from "three";
import type { Creature } from "../../../../combat/types";
import { newAnimState } from "../../../../models/anim-state";
import { flash, makeMonsterModel } from "../../../../models/models";
import { memoryOf } from "../../../../models/rig/animate-rig";
import { CAVALEIRO } from "../../../../models/rig/rider";
import { animalRig, animateAnimal } from "../../../../models/rig/rig";
import type { AnimState, HumanoidModel, Model } from "../../../../models/types";
import { eachMesh } from "../../../../render/geometry/meshes";
import type { DebugApi } from "../../../types";
import { openField } from "../../fixtures/field";
import { animalClipName, animalRigCreatures, clipName, hasCharacterAnims } from "../../fixtures/models";
import { ownPet, standEast } from "../../fixtures/pets";
import { checksOf } from "../../registry";

/** Animals from model files: their clips and coats, their saddles, and who sits in them. */
const check = checksOf("rig");

/**
 * A missing object gives a point whose x is NaN and whose y and z are 0. A distance to it is
 * therefore NaN, and a comparison with NaN is false, so a missing bone can't pass a distance test.
 */
const placeOf = (object?: Object3D): Vector3 => object?.getWorldPosition(new Vector3()) ?? new Vector3(Number.NaN);

/** The player's own animal, east of him and told to stay, and he in its saddle. */
function mounted(d: DebugApi, type: string, distance: number): Creature {
  const pet = ownPet(d, type, distance, { command: "ficar" });
  standEast(d, pet, 1);
  d.g.mountPet(pet);
  return pet;
}

/** Sets an animal free, and it walks away. */
function letGo({ g }: DebugApi, pet: Creature): void {
  // The rider gets off first, while the animal is still his and still in the list. Ownership goes
  // last.
  g.dismount();
  // The animal must be in `g.pets`: for one that is not there `indexOf` gives -1, and `splice`
  // would take the last pet out instead.
  g.pets.splice(g.pets.indexOf(pet), 1);
  pet.owner = null;
}

/**
 * Closes a riding check. The animal is let go before it is removed, so no rider sits on it and no
 * pet entry points to it when it leaves the world; god mode then ends and the hero returns to
 * town.
 */
function backHome(d: DebugApi, pet: Creature): void {
  letGo(d, pet);
  d.remove(pet);
  d.god(false);
  d.tp("town");
}

/**
 * Read through `g.model` at each call, so it follows the hero when a new character replaces his
 * model.
 */
const inner = ({ g }: DebugApi) => g.model.inner;

check(
  223,
  "cavaleiro montado: em marcha a espada fica no ombro (para cima e para trás, fora da cabeça da montaria); no golpe o tronco gira para o lado",
  (a, d) => {
    const { g } = d;
    d.newChar("guerreiro");
    d.god();
    openField(d);
    // Leaves before an animal is made, so nothing has to be brought back home.
    if (!inner(d)) return a.ok(true, "sem personagem animado (pulado)");
    const griffin = mounted(d, "grifo", 3);
    // At this angle the hero faces +z, which lets the test below read "backwards" from z alone.
    g.rotY = 0;
    // -1 means that no blow is running. The 1.2 s that follow let the riding pose settle fully.
    g.anim.attack = -1;
    d.step(1.2);
    // The sword is told apart from other held things by the part it hangs on, not by its place in
    // the list.
    const sword = g.model.held.find(({ parent }) => parent === g.model.parts["handR"]);
    a.ok(sword, "espada na mão");
    if (sword) {
      // Brings the matrices in line with the last pose before points are carried from the sword's
      // space to the world.
      g.model.root.updateMatrixWorld(true);
      // A point 0.75 up the sword's own y axis stands for the tip; its origin is the grip.
      const tip = sword.localToWorld(new Vector3(0, 0.75, 0));
      const grip = placeOf(sword);
      const above = tip.y - placeOf(inner(d)?.bones["upperarm_r"]).y;
      a.gt(above, 0.25, `ponta acima do ombro (${above.toFixed(2)})`);
      a.lt(tip.z, grip.z, `lâmina para trás (frente = +z: ponta ${tip.z.toFixed(2)} × punho ${grip.z.toFixed(2)})`);
      const head = griffin.model.bones["head"];
      if (head) {
        // `far` is the distance from the head to the tip and `near` the one to the grip. The names
        // follow the order of the array, not which of them is greater.
        const [far, near] = [tip, grip].map((point) => point.distanceTo(placeOf(head))) as [number, number];
        a.ok(far > 0.6 && near > 0.5, `longe da cabeça do grifo (${far.toFixed(2)} m)`);
      }
    }
    const memory = memoryOf(g.model);
    // Starts a blow of 0.6 s by hand. The 0.2 s stepped next bring it a third of the way, where
    // the trunk should be turned.
    Object.assign(g.anim, { attack: 0, attackDur: 0.6 });
    d.step(0.2);
    // These are copies of the numbers in mid-blow. The later test reads `memory` again, since the
    // copies don't change.
    const { rideTwist, rideRest } = memory;
    a.ok(rideTwist > 0.5 && rideRest < 0.5, `golpe: tronco gira (${rideTwist.toFixed(2)}) e a pose de marcha sai`);
    g.anim.attack = -1;
    d.step(1);
    a.ok(memory.rideRest > 0.9 && memory.rideTwist < 0.1, "depois do golpe volta à marcha");
    backHome(d, griffin);
  },
);

/** Degrees by which the line from the right one of two bones to the left one is turned from the rider's side. */
function turnOf(model: Model, left?: Object3D, right?: Object3D): number {
  // Just x and z of this line are used, so a shoulder that is raised or lowered doesn't count as a
  // turn.
  const line = placeOf(left).sub(placeOf(right));
  // Column 0 of the world matrix is the model's own x axis, the direction to which a rider sitting
  // straight has this line parallel.
  const side = new Vector3().setFromMatrixColumn(model.root.matrixWorld, 0);
  // The plain difference of two angles can leave the range of a half turn: 170° - (-170°) is 340°.
  // Passing it through sine and cosine folds that to -20°, and the absolute value gives 20°.
  const turn = Math.atan2(line.z, line.x) - Math.atan2(side.z, side.x);
  return Math.abs(MathUtils.radToDeg(Math.atan2(Math.sin(turn), Math.cos(turn))));
}

check(
  224,
  "golpe montado (soco, espada, arco): quadril fica na sela e os ombros não giram além do limite (antes rodavam até ~170°)",
  (a, d) => {
    const { g } = d;
    d.newChar("guerreiro");
    d.god();
    openField(d);
    if (!inner(d)?.actions["Ride_Idle"]) return a.ok(true, "pulado (sem clipes de montaria)");
    const horse = mounted(d, "cavalo", 1.5);
    d.step(0.5);
    const { limite } = CAVALEIRO;
    // The bare fist comes first, and `unequipAll` runs before each round, so no weapon is left
    // over from the round before.
    for (const weapon of ["none", "espada_longa", "arco"]) {
      d.unequipAll();
      if (weapon !== "none") {
        d.give(weapon);
        d.equip(weapon);
      }
      d.step(0.5);
      // Both hold the greatest turn seen in this round, so one bad frame in the middle of a blow
      // is enough to fail.
      let [shoulders, hips] = [0, 0];
      for (let i = 0; i < 48; i++) {
        const { anim } = g;
        // 48 steps of 0.05 s make 2.4 s, and a new blow starts at steps 0, 12, 24 and 36, that is
        // every 0.6 s. In between, the branch below pushes the progress on by 0.05 / 0.6, about
        // 0.083 a step.
        if (i % 12 === 0) Object.assign(anim, { attack: 0, attackDur: 0.6 });
        else if (anim.attack >= 0) anim.attack = anim.attack + 0.05 / 0.6 >= 1 ? -1 : anim.attack + 0.05 / 0.6;
        d.step(0.05);
        // Looked up after the change of weapon, so the bones belong to the body now in use.
        const { clavicle_l, clavicle_r, thigh_l, thigh_r } = inner(d)!.bones;
        shoulders = Math.max(shoulders, turnOf(g.model, clavicle_l, clavicle_r));
        hips = Math.max(hips, turnOf(g.model, thigh_l, thigh_r));
      }
      a.lt(hips, 8, `${weapon}: quadril na sela (giro máx. ${hips.toFixed(0)}°)`);
      // The trunk may pass the configured limit by up to 6° before this fails.
      a.lt(shoulders, limite + 6, `${weapon}: ombros até ${limite}° (máx. ${shoulders.toFixed(0)}°)`);
    }
    backHome(d, horse);
  },
);

type Furred = Mesh<Mesh["geometry"], MeshStandardMaterial>;

function materialsOf(model: Model): MeshStandardMaterial[] {
  // A set, because several meshes can share one material and it should count once.
  const found = new Set<MeshStandardMaterial>();
  eachMesh<Furred>(model.root, ({ material }) => found.add(material));
  return [...found];
}

/** The middle of a picture. */
function middleOf({ map }: MeshStandardMaterial): [number, number, number] {
  // The material must have a map with a picture; the caller tests that first. Shifting right by
  // one halves the size to a whole pixel, so a width of 1024 reads column 512.
  const image = map?.image as HTMLCanvasElement;
  const canvas = document.createElement("canvas");
  // A canvas of one pixel is enough: just the middle pixel is copied, without scaling.
  canvas.width = canvas.height = 1;
  const pen = canvas.getContext("2d")!;
  pen.drawImage(image, image.width >> 1, image.height >> 1, 1, 1, 0, 0, 1, 1);
  const [red = 0, green = 0, blue = 0] = pen.getImageData(0, 0, 1, 1).data;
  return [red, green, blue];
}

// Registered under a group of its own, apart from the `rig` checks around it.
checksOf("animais")(
  235,
  "variantes brancas (dragão branco, urso polar, lobo das neves): textura em cinza e clara; o piscar de golpe usa os materiais em uso",
  (a, d) => {
    openField(d, 40);
    // The second name is the coloured animal to compare with. Entries without one skip that
    // comparison.
    for (const [type, coloured] of [["dragao_branco", "dragao"], ["urso_polar"], ["lobo_neve"]] as const) {
      const white = d.spawn(type, 6);
      if (!white.model.animal) {
        a.ok(true, `${type}: sem o modelo animado (gráfico baixo)`);
        d.remove(white);
        continue;
      }
      const materials = materialsOf(white.model);
      // The first material with a picture is taken as the coat; eyes or claws may have a plain
      // colour.
      const coat = materials.find(({ map }) => map);
      a.ok(coat?.map instanceof CanvasTexture, `${type}: textura do corpo trocada pela versão em cinza`);
      if (coat?.map) {
        const [red, green, blue] = middleOf(coat);
        // Grey means equal channels. A spread of 1 is allowed for rounding: (120, 121, 120)
        // passes, (120, 122, 120) does not.
        const spread = Math.max(red, green, blue) - Math.min(red, green, blue);
        a.ok(spread <= 1, `${type}: pixel da textura sem cor (${red}, ${green}, ${blue})`);
        // The material's colour multiplies the texture, so a factor above 1 brightens it. Testing
        // the smallest channel makes sure that red, green and blue are all raised.
        const least = Math.min(...coat.color.toArray());
        a.gt(least, 1.5, `${type}: clareado (${least.toFixed(2)})`);
      }
      const { mats } = white.model;
      // The length is tested too, because `every` is true for an empty list. Flashing a material
      // that no mesh wears would change nothing on screen.
      const used = mats.length > 0 && mats.every((material) => materials.includes(material as MeshStandardMaterial));
      a.ok(used, `${type}: piscar de golpe nos materiais em uso`);
      if (coloured) {
        const other = d.spawn(coloured, 6);
        // The coloured animal must still have its own picture: making a grey copy for the white
        // one must not alter what the two share.
        const grey = materialsOf(other.model).some(({ map }) => map instanceof CanvasTexture);
        a.ok(!grey, `${type}: o original continua colorido`);
        d.remove(other);
      }
      d.remove(white);
    }
    d.clearArea(40);
  },
);

const VALLEY = ["coelho", "cervo", "cavalo", "lhama", "urso_pardo", "lobo", "pantera", "corcel_sombrio", "dragao"];
/**
 * The default covers an undefined `tack` and `??` a null one; both count as no pieces.
 */
const shownTack = ({ tack = [] }: Model): number => (tack ?? []).filter(({ visible }) => visible).length;

check(237, "animais: cada criatura de animal usa o .glb com clipes, tamanho coerente e sela só com dono", (a, d) => {
  openField(d);
  const all = animalRigCreatures();
  const known = new Set(all.map(([type]) => type));
  // Guards the loop below, which can only test types that the list contains.
  a.ok(
    VALLEY.every((type) => known.has(type)),
    `criaturas de animal do vale presentes (${all.length} no total)`,
  );
  for (const [type, def] of all) {
    if (!animalRig(def.model)) {
      a.ok(true, `${type}: asset indisponível (pulado)`);
      continue;
    }
    const creature = d.spawn(type, 6, { passive: true });
    const { model } = creature;
    a.ok(model.animal && model.kind === "animal" && model.sub === def.model, `${type}: modelo animado`);
    const { actions } = model as unknown as { actions: Record<string, unknown> };
    for (const clip of ["Idle_Loop", "Walk_Loop", "Attack", "Hit", "Death"])
      a.ok(actions[clip], `${type}: clipe ${clip}`);
    // A wide range, meant to catch a wrong scale rather than a slightly wrong size.
    a.ok(model.height > 0.2 && model.height < 12, `${type}: altura ${model.height.toFixed(2)}`);
    d.step(0.1);
    a.eq(shownTack(model), 0, `${type}: selvagem sem sela/arreio`);
    if (def.mount) {
      const pieces = model.tack?.length ?? 0;
      a.gt(pieces, 0, `${type}: tem sela/arreio`);
      a.ok(model.seatPos, `${type}: tem assento`);
      // Makes the animal owned by setting the two things directly, without taming. The saddle's
      // visibility changes in the following step, not at once.
      creature.owner = "me";
      d.g.pets.push(creature);
      d.step(0.1);
      a.eq(shownTack(model), pieces, `${type}: com dono mostra a sela`);
      // Takes the animal out of `g.pets` again before it is removed, the counterpart of the push
      // above.
      letGo(d, creature);
    }
    d.remove(creature);
  }
});

check(
  238,
  "animais: estado → clipe (parado, andar, correr, ataque, golpe recebido, morte) no modelo e no jogo",
  async (a, d) => {
    if (!animalRig("wolf")) return a.ok(true, "pulado");
    // This wolf isn't spawned in the game, so nothing but `probe` animates it.
    const wolf = makeMonsterModel("wolf", 1);
    // Each call builds a fresh state, so a change lasts for one call. What carries over from call
    // to call is the memory kept with the wolf's model, such as the clip that is playing.
    const probe = (change: Partial<AnimState> = {}): string | null => {
      animateAnimal(wolf, { ...newAnimState({ speedK: 1 }), ...change }, 0.05);
      return animalClipName(wolf);
    };
    // Feeds idle states until the clip changes, for at most 60 × 0.05 = 3 s, and then wants the
    // idle clip rather than just another one.
    const settles = (clip: string): boolean => {
      for (let i = 0; i < 60 && animalClipName(wolf) === clip; i++) probe();
      return animalClipName(wolf) === "Idle_Loop";
    };
    a.eq(probe(), "Idle_Loop", "parado");
    a.eq(probe({ moving: true, speedK: 0.8 }), "Walk_Loop", "andando");
    a.eq(probe({ moving: true, speedK: 2 }), "Run_Loop", "correndo");
    a.eq(probe({ attack: 0 }), "Attack", "ataque");
    a.eq(probe({ attack: 0.5 }), "Attack", "ataque continua");
    a.ok(settles("Attack"), "volta a parado depois do ataque");
    // Being hit isn't part of the state passed in. The flash alone triggers the reaction, which
    // the next `probe` shows even though the flash is already off.
    flash(wolf, true);
    flash(wolf, false);
    a.eq(probe(), "Hit", "golpe recebido → Hit");
    a.ok(settles("Hit"), "volta a parado depois do golpe");
    a.eq(probe({ dead: 0.3 }), "Death", "morte");
    a.eq(probe({ dead: 1 }), "Death", "continua morto");

    const { g } = d;
    openField(d);
    d.god();
    d.skill("espadas", 100);
    const bear = d.spawn("urso_pardo", 1.6, { hp: 999, aggressive: true });
    // State and target are set by hand, so the bear attacks without having to notice the hero
    // first.
    bear.state = "chase";
    bear.target = g.me;
    const shows = (clip: string) => (): boolean => animalClipName(bear.model) === clip;
    await d.stepUntil(shows("Attack"), 6);
    a.ok(shows("Attack")(), `urso atacando toca Attack (${animalClipName(bear.model)})`);
    // Waits for the attack clip to end, so that the reaction to a blow has room to show.
    await d.stepUntil(() => !shows("Attack")(), 4);
    d.target(bear);
    await d.withRng("lucky", () => g.resolvePlayerHit(bear));
    d.step(0.05);
    // Both clips are accepted, since the bear may already have begun its next attack.
    a.ok(shows("Hit")() || shows("Attack")(), `urso golpeado reage (${animalClipName(bear.model)})`);
    // One point of life left, so that the next blow kills.
    bear.hp = 1;
    await d.withRng("lucky", () => g.resolvePlayerHit(bear));
    d.step(0.1);
    a.ok(!bear.alive, "urso morto");
    a.ok(shows("Death")(), "urso morto toca Death");
    d.god(false);
  },
);

check(
  239,
  "montaria animada: quadril do cavaleiro no osso da sela, parado e andando; sela some ao perder o dono",
  async (a, d) => {
    if (!animalRig("horse") || !(await hasCharacterAnims())) return a.ok(true, "pulado");
    const { g } = d;
    openField(d);
    d.god();
    for (const type of ["cavalo", "lhama", "corcel_sombrio"]) {
      const pet = ownPet(d, type, 1.5);
      g.mountPet(pet);
      a.eq(g.mount, pet, `${type}: montado`);
      const { model } = pet;
      for (const [jx, doing] of [
        [0, "parado"],
        [1, "andando"],
      ] as const) {
        // Pushes the movement stick sideways, or leaves it at rest for the standing case.
        g.input.jx = jx;
        d.step(0.5);
        const label = `${type} ${doing}`;
        const seat = model.seatPos;
        a.ok(seat, `${type}: assento calculado`);
        if (!seat) continue;
        const hips = placeOf((g.model as HumanoidModel).bones["hips"]);
        a.lt(Math.hypot(hips.x - seat.x, hips.z - seat.z), 0.05, `${label}: quadril sobre a sela (xz)`);
        // The hips belong 0.06 above the seat point: with the seat at 1.30 and the hips at 1.36
        // the result is 0.
        const off = hips.y - seat.y - 0.06;
        a.lt(Math.abs(off), 0.05, `${label}: quadril na altura da sela (${off.toFixed(3)})`);
        a.gt(seat.y - placeOf(model.root).y, 0.5, `${label}: sela acima do chão`);
        const rider = inner(d);
        // The position of the hips has been tested by now; a rider without riding clips only
        // misses the tests on clips and pace.
        if (!rider?.actions["Ride_Idle"]) continue;
        const gait = animalClipName(model);
        // The expected clip follows from what the mount really plays. With the stick pushed and
        // the mount in `Run_Loop` it is `Ride_Gallop`, in another gait `Ride_Walk`.
        const wanted = jx ? (gait === "Run_Loop" ? "Ride_Gallop" : "Ride_Walk") : "Ride_Idle";
        a.eq(clipName(g.model), wanted, `${label}: cavaleiro em ${wanted} (montaria em ${gait})`);
        if (!jx) continue;
        // The two defaults differ on purpose of the test: a mount without a clip counts as pace 1,
        // a rider without one as 0, so that pair is not taken for a match.
        const pace = model.cur?.timeScale ?? 1;
        const difference = Math.abs((rider.cur?.timeScale ?? 0) - pace);
        a.lt(difference, 0.01, `${label}: ritmo do cavaleiro = ritmo da montaria`);
      }
      g.input.jx = 0;
      const pieces = model.tack?.length ?? 0;
      // `pieces` is tested as well, because 0 shown out of 0 would look like a match.
      a.ok(pieces && shownTack(model) === pieces, `${type}: montado com sela`);
      g.dismount();
      d.step(0.1);
      a.eq(shownTack(model), pieces, `${type}: desmontado mas com dono mantém a sela`);
      // Getting off kept the saddle on; it is the loss of the owner that takes it away, one step
      // later.
      letGo(d, pet);
      d.step(0.1);
      a.eq(shownTack(model), 0, `${type}: sem dono tira a sela`);
      d.remove(pet);
    }
    d.god(false);
  },
);
