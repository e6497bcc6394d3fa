/** The crypts under the swamp: their light, doors, traps and creatures, and the grate before the Ossário. */
import { groundDist } from "../../../../base/distance";
import type { Creature } from "../../../../combat/types";
import { MONSTERS } from "../../../../data/index";
import { OSSUARY, OSSUARY_TEXTS } from "../../../../data/ossuary";
import type { Corpse } from "../../../../game/types";
import {
  CRYPT,
  CRYPT_CELL,
  cryptCellChar,
  cryptDoorPoints,
  cryptWalkable,
} from "../../../../world/terrain/dungeons/crypt";
import { REGIONS, regionAt } from "../../../../world/terrain/frames";
import { ASH } from "../../../../world/terrain/regions/ash";
import { SWAMP } from "../../../../world/terrain/regions/swamp";
import type { RegionFrame } from "../../../../world/terrain/types";
import type { Door, GroundPoint, Trap } from "../../../../world/types";
import type { DebugApi } from "../../../types";
import { insideArea } from "../../fixtures/areas";
import { fakeDivivi, sentOf } from "../../fixtures/fake-net";
import { find, panelText } from "../../fixtures/page";
import { ownPet } from "../../fixtures/pets";
import { endInValley, lookAround, semEmoji } from "../../fixtures/region";
import { checksOf } from "../../registry";
import { onEnd, swap } from "../../undo";

/**
 * Both register under the same group; rule marks its checks as able to run headless, check does
 * not.
 */
const check = checksOf("regioes");
const rule = checksOf("regioes", { headless: true });

const place = ({ x, z }: GroundPoint): string => `(${Math.round(x)}, ${Math.round(z)})`;
const onFloor = ({ x, z }: GroundPoint): boolean => cryptWalkable(x, z);

rule(
  246,
  "cripta: luz do herói em todo gráfico (baixo sem luz pontual), tocha e Visão Noturna clareiam e afastam a névoa",
  (a, d) => {
    const { g } = d;
    d.god();
    endInValley(d);
    // Registered before the torch and the clock are touched, so the undo is in place whichever
    // step below fails.
    onEnd(() => {
      d.unequipAll();
      d.time(0.5);
    });
    // The sky is updated first, so each reading shows the light for the equipment and status of
    // that moment. A missing hero light or fog reads as 0.
    const read = (): { hemi: number; hero: number; far: number } => {
      g.updateSky(0.05);
      const fog = g.scene.fog as { far: number } | null;
      return { hemi: g.hemi.intensity, hero: g.heroLight?.intensity ?? 0, far: fog?.far ?? 0 };
    };
    const torch = (): void => {
      d.give("tocha");
      d.equip("tocha");
    };
    d.time(0.95);
    g.travel("dungeon");
    d.step(0.3);
    const plain = read();
    // The hero light may be null, depending on the graphics setting; that case is covered in the
    // second half by taking the light away.
    a.ok(!g.heroLight || plain.hero > 5, `luz do herói na cripta: ${plain.hero}`);
    torch();
    const lit = read();
    if (g.heroLight) a.gt(lit.hero, plain.hero * 1.4, `tocha: luz mais forte: ${plain.hero} → ${lit.hero}`);
    a.gt(lit.far, plain.far + 8, "tocha: enxerga mais longe");
    d.unequipAll();
    g.status.light = 60;
    a.gt(read().far, plain.far + 10, "Visão Noturna vale dentro da cripta");
    // Reset here, or Night Vision would brighten the readings without a hero light as well.
    g.status.light = 0;

    // From here on the check runs without a hero light, whatever the graphics setting. swap comes
    // from the undo helpers, so the light is put back afterwards.
    swap(g, "heroLight", null);
    const dim = read();
    a.gt(dim.hemi, 3, "baixo: claridade ambiente em vez da luz do herói");
    torch();
    // The hemisphere light has to make up for the missing hero light, so the torch must show
    // there. It stays equipped for the night reading in the valley, and the undo registered above
    // takes it off.
    a.gt(read().hemi, dim.hemi + 1.5, "baixo: tocha clareia");
    g.travel("vale");
    d.time(0.95);
    d.step(0.2);
    a.gt(read().hemi, 1, "baixo: tocha clareia a noite no vale");
  },
);

check(
  247,
  "viagem: Cinzaterra, Criptas e volta levam o jogador, os pets e a montaria; andar não devolve ao vale",
  async (a, d) => {
    const { g } = d;
    d.tp(-40, 60);
    d.clearArea();
    d.god();
    endInValley(d);
    const follower = ownPet(d, "lobo", 2);
    const stayer = ownPet(d, "lobo", 3);
    // A pet told to stay is the counterpart of the follower: it shows that travel takes along
    // those that follow and not all that are owned.
    stayer.command = "ficar";
    const near = ({ pos }: Creature, metres = 6): boolean => groundDist(pos, g.pos) < metres;
    // Splits the move into 20 pieces, so a distance of 2 becomes steps of 0.1 and collision is
    // tested along the way.
    const smallStep = (x: number, z: number): void => {
      for (let i = 0; i < 20; i++) g.tryMove(x / 20, z / 20);
    };
    // Goes through the joystick input and the game's own step, where smallStep calls tryMove
    // directly. The input has to return to 0, or the player would keep walking in later steps.
    const walkEast = (): void => {
      g.input.jx = 1;
      d.step(1);
      g.input.jx = 0;
    };

    g.travel("ash");
    a.ok(insideArea(g.pos, ASH), `em Cinzaterra: ${place(g.pos)}`);
    a.finite(g.pos.y, "altura");
    a.ok(near(follower), "pet seguidor veio junto");
    // x = 600 separates the valley from the ash lands here: the stayer must remain below it, and
    // the follower must be found above it after the walk.
    a.lt(stayer.pos.x, 600, `pet em "${stayer.command}" continua no vale`);
    const { x } = g.pos;
    smallStep(2, 0);
    // The step asks for 2, so a shift of 3 or more would mean that the player was moved by
    // something else, such as a return to the valley.
    a.ok(insideArea(g.pos, ASH) && Math.abs(g.pos.x - x) < 3, "um passo em Cinzaterra não teleporta");
    walkEast();
    a.ok(insideArea(g.pos, ASH), "andar com o joystick fica em Cinzaterra");
    d.step(1.5);
    a.ok(follower.pos.x > 600 && near(follower, 12), "pet acompanha em Cinzaterra");

    g.travel("dungeon");
    // Reads g.pos at the moment of the call, so one helper serves after the arrival, the small
    // step and the walk.
    const below = (label: string): void => a.ok(insideArea(g.pos, CRYPT) && onFloor(g.pos), label);
    below("nas Criptas, em piso");
    a.ok(near(follower) && onFloor(follower.pos), "pet desceu às Criptas, em piso");
    smallStep(0, 2);
    below("um passo nas Criptas fica no piso");
    walkEast();
    below("andar com o joystick fica nas Criptas");

    await g.travel("swamp_cripta");
    // If the gate is missing, the distance is taken to the origin and the assertion fails instead
    // of throwing.
    a.ok(
      insideArea(g.pos, SWAMP) && groundDist(g.pos, g.world.cryptGate ?? { x: 0, z: 0 }) < 0.5,
      "subir sai diante do Mausoléu Afundado, no Pântano",
    );
    a.ok(near(follower), "pet subiu junto");
    await g.travel("vale");
    a.lt(groundDist(g.pos, g.world.passGate), 0.5, "voltar de Cinzaterra sai na passagem");

    const horse = ownPet(d, "cavalo", 1.5);
    g.mountPet(horse);
    a.ok(g.mount === horse, "montado");
    g.travel("ash");
    // A mount must share the rider's place, so the limit is 0.5 and not the 6 allowed to a
    // follower.
    a.ok(insideArea(horse.pos, ASH) && near(horse, 0.5), "a montaria viaja com o cavaleiro");
    walkEast();
    a.ok(insideArea(g.pos, ASH), "montado, andar fica em Cinzaterra");
    g.dismount();
  },
);

/** How a door stands, and how to put it back so. */
function keepDoor(door: Door): void {
  // Copies the plain values before the door is touched. mesh and leaf are live objects that the
  // animation moves, so keeping just the references would restore nothing.
  const { open, t, col, mesh, leaf, left } = door;
  const { on } = col;
  const [low, high, turn] = [mesh.position.y, leaf?.position.y, leaf?.rotation.y];
  onEnd(() => {
    Object.assign(door, { open, t, left });
    col.on = on;
    mesh.position.y = low;
    // Some doors have no leaf and move by their mesh alone, whose height is already back at this
    // point.
    if (!leaf) return;
    leaf.position.y = high ?? 0;
    leaf.rotation.y = turn ?? 0;
  });
}

function shut(door: Door): void {
  // Sets the state and the collider but leaves the mesh where it is; drawing the door shut is up
  // to world.update.
  Object.assign(door, { open: false, t: 0, left: null });
  door.col.on = true;
}

check(
  248,
  "portas das Criptas seguram o jogador até abrir; abrir libera a passagem (col.on = false) e anima",
  (a, d) => {
    const { g } = d;
    d.god();
    g.travel("dungeon");
    endInValley(d);
    const { doors = [], grid } = g.world;
    a.eq(doors.length, cryptDoorPoints().length, "uma porta por célula D");
    // The order matters: keepDoor has to see the doors as found, before shut changes them.
    doors.forEach(keepDoor);
    doors.forEach(shut);
    const GATE = /porta|grade/i;
    // The grate of the Ossário is left out because it needs a key; check 309 covers it.
    for (const door of doors.filter(({ oss }) => !oss)) {
      const name = place(door);
      // A door is crossed along x when the cells on both sides of it in x can be walked, and along
      // z otherwise. The helpers below follow this axis.
      const alongX = [-CRYPT_CELL, CRYPT_CELL].every((dx) => cryptWalkable(door.x + dx, door.z));
      const along = (metres: number): GroundPoint =>
        alongX ? { x: door.x + metres, z: door.z } : { x: door.x, z: door.z + metres };
      const stand = (metres: number): void => void d.tp(along(metres).x, along(metres).z);
      /** How far beyond the door one comes on foot. */
      const cross = (): number => {
        // Begins one cell before the door and tries 40 steps of 0.2, up to 8 in all. The signed
        // result is negative while the player is still before the door and positive beyond it.
        stand(-CRYPT_CELL);
        for (let i = 0; i < 40; i++) g.tryMove(alongX ? 0.2 : 0, alongX ? 0 : 0.2);
        return alongX ? g.pos.x - door.x : g.pos.z - door.z;
      };
      a.ok(onFloor(along(-CRYPT_CELL)) && onFloor(along(CRYPT_CELL)), `porta ${name} liga dois pisos`);
      a.ok(grid.any(door.x, door.z, 0.4), `fechada ${name} ocupa a passagem`);
      a.lt(cross(), 0, `fechada ${name} segura o jogador`);
      // The walk against the closed door moved the player, so the place is set again before asking
      // what is offered.
      stand(-2.4);
      const label = lookAround(d) ?? "nada";
      a.ok(GATE.test(label), `perto de ${name} oferece ${label}`);
      g.interact();
      a.ok(door.open && !door.col.on, `abriu ${name}`);
      a.ok(!grid.any(door.x, door.z, 0.4), `aberta ${name} não bloqueia`);
      a.gt(cross(), 1, `aberta ${name} deixa atravessar`);
      stand(-2.4);
      a.ok(!GATE.test(lookAround(d) ?? ""), "porta aberta não oferece abrir de novo");
    }

    // Read before the animation is run, so the differences below measure the movement. The values
    // are copied, since leaf and mesh go on changing.
    const before = doors.map(
      ({ leaf, mesh }) => [leaf?.rotation.y ?? 0, leaf?.position.y ?? 0, mesh.position.y] as const,
    );
    // 40 updates of 0.05 make 2 s, within which t has to reach 1.
    for (let i = 0; i < 40; i++) g.world.update(0.05, i * 0.05);
    a.ok(
      doors.every(({ t, oss }) => t === 1 || oss),
      "animação de abrir chega ao fim",
    );
    doors.forEach((door, i) => {
      if (door.oss) return;
      const [turn, high, low] = before[i]!;
      const { kind, leaf, mesh } = door;
      // Each kind opens in its own way: a porta turns its leaf by more than 1 radian, a grade
      // lifts it by more than 2, and a door of another kind sinks its mesh by more than 2.
      const moved =
        kind === "porta"
          ? leaf && Math.abs(leaf.rotation.y - turn) > 1
          : kind === "grade"
            ? leaf && leaf.position.y - high > 2
            : low - mesh.position.y > 2;
      a.ok(moved, `porta ${kind ?? "procedural"} abre na tela ${place(door)}`);
    });
  },
);

check(249, "armadilhas das Criptas: placa e lâmina ferem, têm recarga e poupam fantasmas", (a, d) => {
  const { g } = d;
  g.travel("dungeon");
  endInValley(d);
  const { traps = [] } = g.world;
  const someOf = (kind: Trap["kind"]): boolean => traps.some((trap) => trap.kind === kind);
  a.ok(someOf("plate"), "placas de pressão");
  a.ok(someOf("blade"), "lâminas pendulares");
  for (const trap of traps) {
    const name = `${trap.kind} ${place(trap)}`;
    /** One tick, in which a blade passes the bottom of its swing unless told otherwise. */
    const tick = (phase = -0.08): void => {
      // The phase is set again before each update, so the blade stands at the same point of its
      // swing and a changed result comes from cooldown, ghost or distance.
      if (trap.kind === "blade") trap.ph = phase;
      g.world.update(0.05, 1);
    };
    a.ok(onFloor(trap), `${name} em piso`);
    d.tp(trap.x, trap.z);
    // Health is filled before it is noted, so the damage of the previous trap does not carry over.
    d.full();
    trap.cd = 0;
    const whole = g.state.hp;
    if (trap.kind === "blade") {
      // A quarter of a turn from the bottom of the swing the blade is at its highest, where it
      // must miss. This comes first, while the cooldown is still 0, so the miss is due to height.
      tick(Math.PI / 2 - 0.08);
      a.eq(g.state.hp, whole, `${name} no alto do balanço não fere`);
    }
    tick();
    const hurt = g.state.hp;
    a.lt(hurt, whole, `${name} fere: ${whole} → ${hurt}`);
    a.gt(trap.cd, 0, `${name} entra em recarga`);
    // Same place and same phase as the tick that hurt, which leaves the cooldown as the one thing
    // that can prevent a second wound.
    tick();
    a.eq(g.state.hp, hurt, `${name} não fere de novo na recarga`);
    // Cleared so that being a ghost is the one reason left to be spared. That the cooldown then
    // stays at 0 shows that the trap did not fire at all.
    trap.cd = 0;
    g.state.ghost = true;
    tick();
    g.state.ghost = false;
    a.eq(g.state.hp, hurt, `${name} poupa fantasma`);
    a.eq(trap.cd, 0, `${name} não dispara para fantasma`);
    // An offset of 3 on both axes, about 4.2 in a straight line.
    d.tp(trap.x + 3, trap.z + 3);
    trap.cd = 0;
    tick();
    a.eq(g.state.hp, hurt, `${name} não alcança a 3 m`);
    trap.cd = 0;
  }
});

check(250, "criaturas das regiões: chefes nas salas das Criptas, todas em piso e dentro da região", (a, d) => {
  const { g } = d;
  const { world } = g;
  endInValley(d);
  // Leaves out pets and creatures that come from the network, so the counts cover the region's own
  // population. It filters afresh on each call, because travelling changes the list.
  const local = (type?: string): Creature[] =>
    g.creatures.filter((one) => !one.isPet && !one.net && (!type || one.type === type));
  g.travel("dungeon");
  // Taking the first and the rest apart lets one assertion demand exactly one Vel'Morath.
  const [lich, ...more] = local("velmorath");
  a.ok(lich && !more.length, "um Vel'Morath");
  if (!lich) return;
  a.lt(groundDist(lich.home, world.dungeonBoss), 3, "Vel'Morath nasce na sala do trono");
  a.ok(MONSTERS["velmorath"], "definição do chefe");
  a.ok(lich.model.root.parent, "Vel'Morath está na cena");
  for (const type of ["esqueleto", "carnical", "sentinela", "velmorath"]) {
    const living = local(type).filter(({ home }) => insideArea(home, CRYPT));
    a.gt(living.length, 0, `${type} nas Criptas`);
    for (const { home } of living)
      a.ok(
        onFloor(home) && cryptCellChar(home.x, home.z) !== "D",
        `${type} em ${place(home)} nasce em piso, fora das portas`,
      );
  }
  g.travel("ash");
  for (const type of ["lobo_cinzas", "draco_cinza", "golem_basalto"]) {
    const living = local(type);
    a.gt(living.length, 0, `${type} existe`);
    for (const { home } of living) a.ok(insideArea(home, ASH), `${type} em ${place(home)} nasce em Cinzaterra`);
  }
  for (const key of ["swamp", "ice"]) {
    const region = REGIONS[key] as RegionFrame & { name: string };
    g.travel(key);
    // Narrows the list to homes far to the east before testing the region, so creatures from
    // elsewhere are neither counted nor reported as out of place.
    const living = local().filter(({ home }) => home.x > 1500);
    a.gt(living.length, 10, `criaturas em ${region.name}: ${living.length}`);
    for (const { type, home } of living)
      a.ok(
        insideArea(home, region) && world.heightAt(home.x, home.z) > -1.2,
        `${type} em ${place(home)} dentro de ${region.name}`,
      );
  }
});

check(251, "morrer nas Criptas ou em Cinzaterra vira fantasma e o santuário da região ressuscita lá mesmo", (a, d) => {
  const { g } = d;
  const { world } = g;
  endInValley(d);
  for (const key of ["dungeon", "ash"]) {
    const region = REGIONS[key] as RegionFrame & { name: string };
    g.travel(key);
    // Switches off the protection that other checks turn on, as the player has to be able to die
    // here.
    d.god(false);
    const shrines = world.stations.filter((one) => one.id === "santuario" && insideArea(one, region));
    a.eq(shrines.length, 1, `um santuário em ${region.name}`);
    // The notice must not mention the village, so older messages are removed before the death.
    d.clearLogs();
    g.damagePlayer(99999, null);
    a.ok(g.state.hp <= 0, "morreu");
    d.step(2);
    a.ok(g.state.ghost, "virou fantasma");
    a.ok(d.logHas(/santuário/i, 3), "avisa para procurar o santuário");
    a.ok(!d.logHas(/na vila/i, 3), `aviso não manda para a vila em ${region.name}`);
    if (key === "dungeon") {
      d.tp(world.dungeonBoss.x, world.dungeonBoss.z);
      a.ok(lookAround(d) !== "Ressuscitar", "longe do santuário não ressuscita");
      d.tp(world.dungeonEntry.x, world.dungeonEntry.z);
      // 60 tries of (-0.2, -0.1) would carry the ghost 12 and 6 away from the entry; it must still
      // end on floor.
      for (let i = 0; i < 60; i++) g.tryMove(-0.2, -0.1);
      a.ok(onFloor(g.pos), "fantasma não atravessa as paredes das Criptas");
    }
    const [shrine] = shrines;
    if (!shrine) return;
    // The ghost has to be brought near the shrine, as revival is offered there and not at the
    // place of death.
    d.tp(shrine.x + 0.8, shrine.z + 0.8);
    a.eq(lookAround(d), "Ressuscitar", "santuário oferece ressuscitar");
    g.interact();
    a.ok(!g.state.ghost && g.state.hp > 0, `ressuscitou: ${g.state.hp}`);
    a.ok(insideArea(g.pos, region), `continua em ${region.name}`);
  }
});

/**
 * Joins the group that cripta2.ts uses, but without the headless option.
 */
const ossuary = checksOf("cripta2");

ossuary(
  308,
  "entrada das Criptas no Mausoléu Afundado do Pântano (T4): aviso de área vermelha (sem emoji) antes de descer; Voltar fica no Pântano",
  async (a, d) => {
    const { g } = d;
    const DOWN = "Descer às Criptas";
    d.god();
    endInValley(d);
    await g.travel("swamp_cripta");
    // Read once after the arrival. If the world has no gate, the arrival point stands in, so the
    // later teleports still have a target.
    const gate = g.world.cryptGate ?? g.pos;
    const here = (): string | undefined => regionAt(g.pos.x)?.key;
    // Asked twice, because the first answer closes the window without descending and the second
    // one goes down.
    const ask = (): void => {
      d.tp(gate.x, gate.z - 3.4);
      a.eq(lookAround(d), DOWN, "ação da entrada");
      g.interact();
    };
    a.eq(here(), "swamp", "a entrada fica no Pântano");
    a.ok(
      !g.world.interactables.some((one) => one.gate === "dungeon" && Math.abs(one.x) < 400),
      "nenhuma entrada no vale",
    );
    ask();
    const text = panelText();
    a.eq(g.ui.panelMode, "cripta", "janela de aviso");
    a.ok(text.includes(OSSUARY_TEXTS.entry) && semEmoji(text), `aviso: ${text}`);
    // In this check x below -600 means the crypts, so the two limits tell before and after the
    // descent apart.
    a.gt(g.pos.x, -600, "ainda não desceu");
    find("#crno")?.click();
    a.ok(!g.ui.panelMode && here() === "swamp", "Voltar fica no Pântano");
    ask();
    find("#crdown")?.click();
    // The descent runs on after the click; without waiting for it the position would still be the
    // one in the swamp.
    await g.crossing;
    a.ok(g.pos.x < -600 && !g.ui.panelMode, "desceu às Criptas");
    await g.travel("swamp_cripta");
    a.eq(here(), "swamp", "subiu ao Pântano");
  },
);

/** The grate, down, with the player before it. It stands afterwards as it stood before. */
function atGrate(d: DebugApi): Door {
  const { g } = d;
  g.travel("dungeon");
  const grate = g.world.ossDoor;
  if (!grate) throw new Error("sem grade do Ossário");
  // Kept before it is shut, so the undo returns the grate to the state in which it was found.
  keepDoor(grate);
  d.clearArea(40);
  shut(grate);
  d.tp(grate.x, grate.z - 2.4);
  return grate;
}

ossuary(
  309,
  "grade do Ossário: trancada sem chave; com a chave abre 60 s, a chave é consumida, a grade desce sozinha e de dentro se sai sem chave",
  (a, d) => {
    const { g } = d;
    const { world } = g;
    d.god();
    endInValley(d);
    const grate = atGrate(d);
    const down = (): boolean => !grate.open && grate.col.on;
    const keys = (): number => g.countItem(OSSUARY.key);
    /** How far beyond the grate one comes on foot. */
    const push = (): number => {
      // Starts one cell before the grate and tries 40 steps of 0.2 towards greater z, up to 8 in
      // all. A negative result means the player was held.
      d.tp(grate.x, grate.z - CRYPT_CELL);
      for (let i = 0; i < 40; i++) g.tryMove(0, 0.2);
      return g.pos.z - grate.z;
    };
    const use = (dz: number, label: string): void => {
      d.tp(grate.x, grate.z + dz);
      a.eq(lookAround(d), label, "ação da grade");
      g.interact();
    };
    // The crypt is walked towards greater z, so the door with the greatest z is the last one
    // before the throne room.
    a.eq(grate.z, Math.max(...(world.doors ?? []).map(({ z }) => z)), "a última porta");
    a.ok(
      world.dungeonBoss.z > grate.z && world.dungeonChest.z > grate.z,
      "é a porta antes da sala de Vel'Morath e do baú",
    );

    d.clearLogs();
    use(-2.4, "Grade do Ossário (trancada)");
    a.ok(down(), "sem chave não abre");
    a.ok(d.logHas("trancada por ossos") && d.logHas("Chave de Osso"), "diz que chave falta");
    a.lt(push(), 0, "a grade segura o jogador");

    d.give(OSSUARY.key);
    use(-2.4, "Usar a Chave de Osso");
    a.ok(grate.open && !grate.col.on, "abre com a chave");
    a.eq(keys(), 0, "a chave se gasta");
    // left counts down the open time; the tolerance of 0.01 allows for a tiny step in between.
    a.near(grate.left ?? 0, OSSUARY.open, 0.01, "60 s");
    a.gt(push(), 1, "o jogador passa");

    // The player is moved 6 back from the passage before time runs. The two steps add up to 61 s,
    // just past the 60 s for which the grate stays up.
    d.tp(grate.x, grate.z - 6);
    d.step(30);
    a.ok(grate.open, "depois de 30 s continua aberta");
    d.step(31);
    a.ok(down(), "depois de 60 s desce sozinha");
    // open and the collider change at once, while t follows in world.update, so 2 s of updates are
    // needed before the drawn position can be tested.
    for (let i = 0; i < 40; i++) world.update(0.05, i * 0.05);
    a.eq(grate.t, 0, "embaixo também na tela");
    a.lt(push(), 0, "e segura de novo");

    // A positive offset stands on the throne side, where the label changes and no key is asked
    // for. The count is 0 at this point, so the opening cannot have used one.
    use(2.4, "Erguer a grade (sair)");
    a.ok(grate.open && !keys(), "de dentro se sai sem chave");

    // The grate is closed again first, so the distance is what keeps the key from being spent.
    g.ossClose();
    d.give(OSSUARY.key);
    d.tp(world.dungeonEntry.x, world.dungeonEntry.z);
    g.useItem(g.state.inv.findIndex(({ id }) => id === OSSUARY.key));
    a.eq(keys(), 1, "longe da grade a chave não se gasta");
  },
);

ossuary(
  310,
  "Sentinela abatida (offline) deixa uma Chave de Osso para quem matou; online, o servidor decide a grade para todos",
  (a, d) => {
    const { g } = d;
    const keys = (): number => g.countItem(OSSUARY.key);
    d.god();
    endInValley(d);
    atGrate(d);
    d.tp(-40, 60);
    d.clearArea();
    d.clearLogs();
    const guard = d.spawn("sentinela", 3, { passive: true });
    // With 1 health left a single blow kills. Naming g.me as the source credits the player, on
    // whom the gift of the key depends.
    guard.hp = 1;
    guard.takeDamage(50, g.me);
    const corpse = guard.corpse as Corpse | null;
    a.ok(!guard.alive, "Sentinela abatida");
    a.eq(keys(), 1, "uma Chave de Osso na mochila");
    a.ok(d.logHas("Chave de Osso"), "aviso da chave");
    a.ok(!corpse?.items.some(({ id }) => id === OSSUARY.key), "nenhuma no corpo");

    const sent = fakeDivivi(g, ["ossario", "viagem"]);
    const grate = atGrate(d);
    // Emptied after atGrate, whose journey may send messages of its own, so what is found below
    // comes from the interaction.
    sent.length = 0;
    lookAround(d);
    g.interact();
    a.ok(sentOf(sent, "save")[0]?.now && sentOf(sent, "ossario").length, "divivi: salva e pede ao servidor");
    // The request alone must change nothing: grate and key stay as they are until the replies
    // below arrive.
    a.ok(!grate.open && keys() === 1, "só abre quando o servidor manda");

    const { name } = g.state;
    // The two replies together open the grate and spend the key, and rev becomes the saved
    // revision. The check looks after both, so it does not settle which of them takes the key.
    g.onNet({ t: "ook", key: 1, rev: 9 });
    g.onNet({ t: "odoor", left: 60, by: name });
    a.ok(grate.open && !keys(), "o servidor abre e gasta a chave");
    a.eq(g.state.srvRev, 9, "revisão do servidor");
    // Closed in between, so the next message has to open the grate by itself. It names another
    // player and carries 42 s, which must be taken over instead of a full 60.
    g.ossClose();
    g.onNet({ t: "odoor", left: 42, by: "Rival" });
    a.ok(grate.open, "a chave de outro jogador abre a grade para mim também");
    a.near(grate.left ?? 0, 42, 0.01, "o tempo que falta");
    g.onNet({ t: "odoor", left: 0 });
    a.ok(!grate.open, "o servidor fecha");
    d.clearLogs();
    g.onNet({ t: "oerr", err: OSSUARY_TEXTS.locked });
    a.ok(d.logHas("trancada por ossos"), "recusa do servidor");
    g.onNet({ t: "okey", from: "Sentinela de Ossos" });
    // The count was 0 after the server spent the first key, so 1 here can only come from this
    // message.
    a.eq(keys(), 1, "o servidor manda a chave a quem matou (ou ao líder do grupo)");
  },
);
