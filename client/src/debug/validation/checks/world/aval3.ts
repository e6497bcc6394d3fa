/*
 * Registers in-game checks for special attack icons, the outline shown on a hit, overweight
 * gathering and the story chains. Each check makes a new character, drives the live game through
 * the debug API, then asserts on game state, page elements or renderer counters. The helpers
 * between them feed those checks: one counts draw calls, one normalises markup, one reports kills
 * without a fight and one judges whether a story place can be stood on. Order inside a check
 * matters, because baselines such as gold, corpses or glow colours must be read before the action
 * that changes them.
 */
import type { Material, Mesh, MeshStandardMaterial, Object3D } from "three";
import { groundDist } from "../../../../base/distance";
import type { Creature } from "../../../../combat/types";
import { itemWeight, SPECIALS } from "../../../../data/index";
import { CHAINS, checkChains, stepPlace, storyRegionAt } from "../../../../game/rules/aims/stories";
import { cleanChains } from "../../../../game/rules/aims/story-record";
import type { Game } from "../../../../game/types";
import { RIM_COLOR, rimMaterial } from "../../../../models/models";
import { ICONS, specialIcon } from "../../../../ui/icons/icon-set";
import { cryptWalkable } from "../../../../world/terrain/dungeons/crypt";
import { ASH, ASH_LAYOUT } from "../../../../world/terrain/regions/ash";
import type { GroundPoint } from "../../../../world/types";
import type { DebugApi } from "../../../types";
import { openField } from "../../fixtures/field";
import { EMOJI } from "../../fixtures/keys";
import { find, findAll, panelText, wholeHud } from "../../fixtures/page";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("aval3");
/**
 * The one check registered through this uses game state alone and touches neither page nor
 * renderer, which is what lets it carry the headless flag.
 */
const rule = checksOf("aval3", { headless: true });

/** Draws the scene once and counts. −1 when nothing can be drawn. */
function drawCalls({ scene, camera }: Game): number {
  const { renderer } = window.__tessmar ?? {};
  // Callers test the result with first >= 0, so without a renderer or camera the draw assertions
  // are skipped instead of failing.
  if (!renderer || !camera) return -1;
  scene.updateMatrixWorld();
  // Clears the counters first, so the number returned belongs to this render even if the renderer
  // is set to accumulate over several passes.
  renderer.info.reset();
  renderer.render(scene, camera);
  return renderer.info.render.calls;
}

/** Markup as the page writes it back. */
function parsed(markup: string): string {
  // A browser rewrites markup when serialising it, for example a self-closed SVG path comes back
  // with a separate closing tag. Comparing a raw icon string with innerHTML would therefore fail
  // even for the right drawing, so both sides must take this round trip.
  const box = document.createElement("div");
  box.innerHTML = markup;
  return box.innerHTML;
}

check(116, "ícones dos golpes especiais (A14): um desenho por golpe, SVG válido, sem sigla no botão", (a, d) => {
  const { g } = d;
  d.newChar("guerreiro");
  d.skill("espadas", 100);
  // Starting the set with the plain sword means that a special attack reusing the general icon
  // fails just like two attacks sharing one.
  const seen = new Set<string>([ICONS.sword]);
  for (const id of Object.keys(SPECIALS)) {
    const icon = specialIcon(id);
    a.ok(!seen.has(icon), `${id}: ícone próprio`);
    seen.add(icon);
    // Inline SVG in HTML needs no namespace, but the XML parser puts elements in the SVG namespace
    // only when it is declared, so it is added to the root tag when the icon lacks it.
    const text = icon.includes("xmlns") ? icon : icon.replace("<svg", '<svg xmlns="http://www.w3.org/2000/svg"');
    const doc = new DOMParser().parseFromString(text, "image/svg+xml");
    // DOMParser does not throw on malformed XML; it returns a document holding a parsererror
    // element, so that has to be looked for.
    const sound = !doc.querySelector("parsererror") && doc.documentElement.getAttribute("viewBox") === "0 0 64 64";
    a.ok(sound, `${id}: SVG válido 64×64`);
    a.ok(!EMOJI.test(icon), `${id}: sem emoji`);
  }
  const hud = wholeHud(d);
  for (let i = 0; i < 3; i++) g.setHotbar(i, { t: "special", i });
  // The slots are assigned first, then the bar is built and updated, because the assertions below
  // read the resulting buttons.
  hud.buildHotbar();
  hud.updateHotbar(g);
  for (let i = 0; i < 3; i++) {
    const state = g.hotbarState(i);
    // A slot without a state is passed over, so its assertions do not run at all.
    if (!state) continue;
    const { kind, id = "", label } = state;
    const button = find(`#ab${i}`);
    a.eq(kind, "special", `atalho ${i}: golpe`);
    a.eq(button?.firstElementChild?.innerHTML, parsed(specialIcon(id)), `atalho ${i}: o desenho de ${id}`);
    a.eq(button?.querySelector(".hbl")?.textContent, "", `atalho ${i}: sem a sigla`);
    a.eq(button?.title, label, "o nome fica na dica do botão");
  }
});

check(
  117,
  "golpe recebido tinge só a borda do herói (A17): contorno (casco invertido) invisível fora do golpe, sem material novo por golpe",
  (a, d) => {
    const { g } = d;
    d.newChar("guerreiro");
    openField(d);
    const materials = g.model.mats as MeshStandardMaterial[];
    // Materials without an emissive colour yield 0, which keeps the list the same length and order
    // for the comparison by index further down.
    const glow = () => materials.map((material) => material.emissive?.getHex() ?? 0);
    // Walks the model again on each call, so shells added by a hit are found, and a later count
    // can show whether more were created.
    const shells = (): Mesh<Mesh["geometry"], Material>[] => {
      const found: Object3D[] = [];
      g.model.root.traverse((part) => {
        if (part.userData.rimOf) found.push(part);
      });
      return found as Mesh<Mesh["geometry"], Material>[];
    };
    // The camera comes to rest first: what it sees decides how much is drawn.
    d.step(2);
    const before = glow();
    // Two renders with no hit in between: the second is the baseline for the hit, and their
    // equality tells whether the count is steady enough for the exact comparison at the end.
    const [first, second] = [drawCalls(g), drawCalls(g)];
    g.flashModel();
    const count = shells().length;
    a.gt(count, 0, "cascas criadas no 1º golpe");
    // The comparison is by identity, so a shell carrying its own copy of the material would fail
    // even if it looked the same.
    a.ok(
      shells().every((shell) => shell.visible && shell.material === rimMaterial()),
      "visíveis no golpe, com um material só",
    );
    a.ok(
      glow().every((color, i) => color === before[i] && color !== 0x8a1a10),
      "sem a silhueta vermelha chapada (emissivo dos materiais intacto)",
    );
    // The optional chaining turns a missing uniform into undefined, which fails the colour
    // assertion instead of throwing.
    const rim = rimMaterial() as unknown as { uniforms?: { uRim?: { value: { getHex(): number } } } };
    a.eq(rim.uniforms?.uRim?.value.getHex(), RIM_COLOR, "tom da borda");
    if (first >= 0) {
      a.gt(drawCalls(g), second, "durante o golpe: chamadas a mais (as cascas)");
      const { renderer } = window.__tessmar ?? {};
      // Reads three's internal record for the material. The current program exists there only
      // after the material has been rendered, so this must follow the draw made during the hit.
      // Missing diagnostics count as a pass; only runnable being false fails.
      const program = renderer?.properties.get(rimMaterial()) as {
        currentProgram?: { diagnostics?: { runnable: boolean } };
      };
      a.ok(
        program.currentProgram && program.currentProgram.diagnostics?.runnable !== false,
        "o programa da borda compila",
      );
    }
    d.step(0.2);
    a.ok(
      shells().every((shell) => !shell.visible),
      "depois de 0,12 s: cascas invisíveis",
    );
    // If the two baseline renders already differed, a changed count here would prove nothing about
    // the shells, so the assertion is skipped.
    if (first >= 0 && first === second) a.eq(drawCalls(g), first, "fora do golpe: nenhuma chamada a mais por quadro");
    g.flashModel();
    a.eq(shells().length, count, "2º golpe reaproveita as cascas");
    // Runs the second flash out, so the shells are hidden again when the check ends.
    d.step(0.2);
  },
);

rule(118, "mochila do coletor (A16) e pesca com sobrepeso (A18/B9)", (a, d) => {
  const { g } = d;
  d.newChar("artesao");
  a.eq(g.countItem("minerio_ferro"), 0, "kit do artesão sem os 10 minérios");
  const ore = itemWeight({ id: "minerio_ferro", qty: 1 });
  // Free weight divided by the weight of one ore, rounded down. At 4 per ore, 156 free gives
  // exactly the 39 required, while 155 gives 38 and fails.
  const fit = Math.floor((g.maxWeight() - g.weight()) / ore);
  a.ok(fit >= 39, `cabem ${fit} minérios na 1ª ida (antes 29; peso ${g.weight()}/${g.maxWeight()})`);
  a.eq(ore, 4, "o peso do minério não mudou (mudança de menor impacto)");
  // Adds the remaining free weight plus 20 as a number of ingots, which goes over the limit as
  // long as one ingot weighs at least 1.
  d.give("lingote_ferro", Math.ceil(g.maxWeight() - g.weight() + 20));
  a.gt(g.overweight(), 0, "com sobrepeso");
  const { x, y, z } = g.pos;
  // This rock is built by hand beside the player and is not added to the world's nodes here, so
  // the check does not depend on where real ones stand.
  const rock = { kind: "rock", mat: "ferro", x: x + 2, y, z, charges: 5, max: 5, respawn: 0 };
  for (const [skill, what] of [
    ["pesca", { kind: "water", node: { x: x + 3, z } }],
    ["mineracao", { kind: "node", node: rock }],
  ] as const) {
    // Without this, the message logged in the fishing round could satisfy the mining round.
    d.clearLogs();
    // A text snapshot also catches a changed quantity in an existing stack, which comparing the
    // array with itself would miss.
    const bag = JSON.stringify(g.state.inv);
    // The action is written in directly instead of started by an interaction, so the single tick
    // below is all that runs before the result is read.
    g.action = { ...what, skill, t: 9, dur: 1, tick: 0 } as unknown as Game["action"];
    g.actionTick(0.05);
    const stopped = !g.action && d.logHas("peso demais") && JSON.stringify(g.state.inv) === bag;
    a.ok(stopped, `${skill}: para com "peso demais" e não pega nada`);
    // Clears an action that wrongly survived, so a failure in one round does not carry into the
    // next.
    g.action = null;
  }
});

/** Reports a kill to the game as the fight would. */
const killAt = ({ g }: DebugApi, type: string, x: number, z: number): void =>
  g.onQuestKill({ type, pos: { x, z } } as Parameters<typeof g.onQuestKill>[0]);

check(
  114,
  'história "Os Ladrões da Colheita" do começo ao fim: abate, lugar e baú com guardiões; linha de objetivo, seta e alfinete',
  (a, d) => {
    const { g } = d;
    d.newChar("guerreiro");
    // Within the town the arrow would first lead to a gate.
    d.tp(0, 60);
    d.god();
    // Registered right after the changes, so an exception further down cannot keep the restoring
    // step from being known.
    onEnd(() => {
      d.god(false);
      d.tp("town");
    });
    const { steps, reward } = CHAINS.colheita!;
    const hud = wholeHud(d);
    const box = () => find("#tutobj");
    // Nulls the stored key before refreshing, so no key left from an earlier state can match and
    // leave the old line in place.
    const redraw = (): void => {
      hud._tutKey = null;
      g.ui.tutRefresh();
    };
    // Read before the story starts, because the end of the check compares the gain with the reward
    // exactly.
    const { gold } = g.state;
    a.ok(g.chainStart("colheita"), "começa");
    redraw();
    const line = box()?.textContent ?? "";
    const shown = !box()?.classList.contains("hidden") && box()?.classList.contains("cad");
    a.ok(
      shown && line.includes("História") && line.includes("(0/4)"),
      `a linha embaixo do retrato mostra o passo (${line})`,
    );
    d.step(0.6);
    const homes = g.world.spawnZones.filter(({ type }) => type === "goblin");
    const to = g.tutTarget;
    a.ok(
      homes.some(({ x, z }) => x === to?.x && z === to?.z),
      "a seta aponta a zona dos goblins",
    );
    a.ok(
      hud.questPins().some(({ x, z }) => x === to?.x && z === to?.z),
      "alfinete no mapa",
    );
    // The index is zero-based, so 1 here is the second step in the messages. It is undefined once
    // no story is active.
    const step = () => g.chainCur()?.step;
    for (let i = 0; i < 4; i++) killAt(d, "goblin", 60, 125);
    a.eq(step(), 1, "4 goblins: passo 2");
    a.ok(d.logHas(steps[1]!.title), "o texto do passo novo vai ao chat");
    killAt(d, "lobo", 0, -120);
    a.eq(g.chainCur()?.n, 0, "outra criatura não conta");
    killAt(d, "goblin_batedor", -20, 95);
    a.eq(step(), 2, "batedor: passo 3 (ir a um lugar)");
    d.step(0.6);
    const stone = stepPlace(steps[2]!)!;
    a.eq(g.tutTarget?.x, stone.x, "a seta aponta o lugar");
    d.tp(stone.x, stone.z);
    d.step(1.2);
    a.eq(step(), 3, "chegou ao lugar: passo 4 (o baú)");

    // Taken before the player goes to the hideout, because the chest and its guards are recognised
    // below as whatever was not there yet.
    const [corpses, creatures] = [new Set(g.corpses), new Set(g.creatures)];
    const lair = stepPlace(steps[3]!)!;
    d.tp(lair.x + 2, lair.z);
    d.step(1.2);
    const chest = g.corpses.find((corpse) => !corpses.has(corpse) && corpse.type === "chest");
    const full = chest && /esconderijo/i.test(chest.name) && chest.items.length && chest.gold > 0;
    a.ok(full, "o baú surge com saque");
    // A creature counts as a guard when its home lies within 1 of the chest, so others that happen
    // to spawn meanwhile are left out.
    const isGuard = ({ home }: Creature) => !!chest && groundDist(home, chest) < 1;
    const fresh = g.creatures.filter((one) => !creatures.has(one) && isGuard(one));
    // Sorting removes any dependence on spawn order, and the joined text demands exactly two
    // goblins and one scout.
    a.eq(
      fresh
        .map(({ type }) => type)
        .sort()
        .join(),
      "goblin,goblin,goblin_batedor",
      "com os guardiões",
    );
    // The story closes on reaching the hideout, with the guards still alive and the chest
    // unopened. That is why the gold gained must equal the reward and nothing more.
    a.ok(
      !g.chainCur() && g.state.gold - gold === reward.gold && g.cadeias().done.colheita === 1,
      "história concluída: prêmio pago",
    );
    a.ok(!g.chainOffers().includes("colheita"), "a mesma história só volta depois da recarga");
    redraw();
    a.ok(!box()?.classList.contains("cad"), "a linha volta ao normal");
    // Removes what the last step spawned, so guards and chest do not linger into later checks.
    for (const guard of fresh) d.remove(guard);
    if (chest) g.removeCorpse(chest);
  },
);

/** Dry, neither on a peak nor in lava; in the crypts it is floor. */
function firmGround({ world }: Game, region: string, { x, z }: GroundPoint): boolean {
  if (region === "dungeon") return cryptWalkable(x, z);
  const height = world.heightAt(x, z);
  // The height must lie strictly between 0.6 and 22. Pool positions are relative to the centre of
  // the ash region, and a margin of 3 is kept around each: for a pool of radius 5 the point must
  // be more than 8 from its centre. This pool test also runs for the valley.
  return (
    height > 0.6 &&
    height < 22 &&
    ASH_LAYOUT.pools.every(([px, pz, r]) => Math.hypot(x - ASH.cx - px, z - ASH.cz - pz) > r + 3)
  );
}

check(
  113,
  "histórias da região (A12): vale, Cinzaterra e Criptas, 3 passos de texto e final com chefe ou baú; oferta pela faixa; painel da Maura",
  (a, d) => {
    const { g } = d;
    d.newChar("guerreiro");
    a.eq(checkChains().join("; "), "", "dados das histórias coerentes");
    // Drops undefined entries and keeps the order of CHAINS, which the comparison of offers at
    // combat 100 relies on.
    const stories = Object.entries(CHAINS).flatMap(([id, chain]) => (chain ? [{ id, ...chain }] : []));
    const regions = stories.map(({ region }) => region);
    a.ok(
      ["vale", "ash", "dungeon"].every((region) => regions.includes(region)),
      `vale, Cinzaterra e Criptas (${regions})`,
    );
    for (const { id, region, steps } of stories) {
      for (const step of steps) {
        const place = stepPlace(step);
        if (place) a.ok(firmGround(g, region, place), `${id}: ${step.title} em chão firme`);
        if (step.kind !== "kill") continue;
        // A kill step needs a spawn zone that holds one of its targets and lies in the story's own
        // region; otherwise it could not be completed there. The region is worked out from x
        // alone.
        const isHome = ({ type, x }: { type: string; x: number }) =>
          step.targets.includes(type) && storyRegionAt(x) === region;
        a.ok(g.world.spawnZones.some(isHome), `${id}: ${step.targets} vive na região da história`);
      }
    }

    g.state.tut = { step: 1, n: 0, t: 0 };
    a.eq(g.chainOffers().join(), "colheita", "novato com o guia ativo: só a história T1");
    g.state.tut.done = true;
    d.skill("espadas", 75);
    const some = g.chainOffers();
    a.ok(some.includes("brasas") && !some.includes("selo"), "combate 75: até o T3, sem o Selo (T4)");
    a.eq(CHAINS.selo?.tier, 4, "o Selo de Vel'Morath é T4 (as Criptas ficam no Pântano)");
    d.skill("espadas", 100);
    a.eq(g.chainOffers().join(), stories.map(({ id }) => id).join(), "combate 100: as T1 a T4");

    d.tp("town");
    g.ui.openPanel("quests");
    const text = panelText;
    // Queries the page on each call, so after the click it sees the buttons as they are then, not
    // ones kept from before.
    const starts = () => findAll("#panel [data-chstart]") as HTMLButtonElement[];
    a.ok(
      text().includes("Histórias da região") && starts().length === 4,
      "o painel da Maura mostra as histórias com Começar",
    );
    find('#panel [data-chstart="colheita"]')?.click();
    a.eq(g.chainCur()?.id, "colheita", "começar pelo painel");
    a.ok(
      starts().every((button) => button.disabled),
      "uma história de cada vez",
    );
    a.ok(
      /Passo\s*1\/4/.test(text()) && !g.quests().active.length,
      "a história em andamento aparece no painel e não ocupa vaga de contrato",
    );
    // The log is read after the refused start, since the left side of the condition runs first.
    a.ok(!g.chainStart("selo") && d.logHas("Conclua ou desista"), "outra história com uma em andamento: recusada");
    g.ui.closePanel();

    // An unknown story must vanish both as the current one and from the finished ones, while the
    // known entry keeps its count of 2.
    const stale = cleanChains({
      cur: { id: "inexistente", step: 9 },
      done: { colheita: 2, xx: 1 },
      cd: { colheita: 50 },
    });
    a.ok(!stale.cur && stale.done.colheita === 2 && !("xx" in stale.done), "save com história que não existe é limpo");
    g.chainDrop();
    a.ok(!g.chainCur() && d.logHas("desistiu"), "desistir");
  },
);

check(
  115,
  "histórias: o abate só conta na região da história; final com chefe paga o item; o passo do baú não repete",
  (a, d) => {
    const { g } = d;
    d.newChar("guerreiro");
    d.skill("espadas", 100);
    // The check teleports into the Crypts, so the return to the valley is registered before that
    // happens.
    onEnd(() => {
      g.travel("vale");
    });
    d.tp("town");
    a.ok(g.chainStart("selo"), "Criptas");
    // The target type is right but the place is in the valley. The same kill is reported again
    // from inside the Crypts below, where it has to count.
    killAt(d, "esqueleto", 140, -140);
    a.eq(g.chainCur()?.n, 0, "esqueleto do cemitério do vale não conta");
    d.tp(-1004, -38);
    killAt(d, "esqueleto", g.pos.x, g.pos.z);
    a.eq(g.chainCur()?.n, 1, "nas Criptas conta");
    g.chainDrop();

    d.tp("town");
    // Writes the story in at its last step, index 3, so the boss kill can be tested without
    // playing the steps before it.
    g.cadeias().cur = { id: "quebra_ossos", step: 3, n: 0 };
    const potions = g.countItem("pocao_vida_maior");
    const { fame } = g.state;
    killAt(d, "grul", 165, 155);
    // Potions must rise by exactly 2, while fame is only given a lower bound, so extra fame from
    // the kill would not fail the check.
    a.ok(
      !g.chainCur() &&
        g.countItem("pocao_vida_maior") - potions === 2 &&
        g.state.fame >= fame + (CHAINS.quebra_ossos?.reward.fame ?? 0),
      "Grul derrotado: história concluída com o item do prêmio",
    );
  },
);
