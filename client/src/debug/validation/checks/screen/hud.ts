/** The HUD while one plays, on phones and desktops. */
import { sleep } from "../../../../base/clock";
import { groundDist } from "../../../../base/distance";
import { finePointer } from "../../../../base/pointer";
import { readStored } from "../../../../base/storage";
import { NEWS, REFUSAL } from "../../../../base/text-colors";
import { inBareFrame } from "../../fixtures/bare-frame";
import { openField, target } from "../../fixtures/field";
import { find, mustFind, pointer, showHud, wholeHud } from "../../fixtures/page";
import { ownPet } from "../../fixtures/pets";
import { waitFrames } from "../../fixtures/wait";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("interface");

/**
 * Width and height in CSS pixels. The check below treats a height of 420 or less as a phone, so
 * these sizes get the touch rules and the desktop ones do not.
 */
const PHONES = [
  [800, 360],
  [873, 393],
] as const;
/** Phones whose browser shows its own bars. */
const IN_BROWSERS = [
  [800, 304],
  [667, 331],
] as const;
const DESKTOPS = [
  [1100, 620],
  [1280, 800],
] as const;
/**
 * Gives the label selectors in READABLE something to match, with the tier and subtitle filled in.
 */
const SAMPLE_LABEL =
  '<div class="label"><div class="bub hidden"></div><div class="ln"><span class="ltier">II</span>Goblin</div>' +
  '<div class="lsub">Contratos da vila</div><div class="lhp"><i></i></div></div>';
const SAMPLE_TITLE =
  '<div id="title"><div class="tcols"><div class="tside"><div id="tprev" class="tprev dollview">' +
  '<div class="dollhint">Arraste para girar</div></div></div></div></div>';
/**
 * Texts that must be at least 11 px at every size tested, desktops included.
 */
const READABLE = [
  ...[".label .lsub", ".label .ltier", "#compass", "#hbstyle", "#actions .hb .hbl", ".bar span", ".tname"],
  ...["#tutobj .tuthead", "#tutobj .tuttx"],
];
const BUTTONS = ["btn-attack", "ab0", "btn-dodge", "btn-potion", "btn-tab", "btn-page"];

check(
  301,
  "HUD do celular (800×360, 873×393): botões de luta ≥ 44 px, fontes ≥ 11 px, quadro do alvo fora do menu (B1), faixa fora do centro e criação (B7)",
  async (a) => {
    for (const size of [...PHONES, ...DESKTOPS]) {
      const [width, height] = size;
      const where = `${width}×${height}`;
      const phone = height <= 420;
      await inBareFrame("#hud", size, (page) => {
        const one = (selector: string): HTMLElement => mustFind(page, selector);
        const box = (selector: string) => one(selector).getBoundingClientRect();
        // Asks the frame's own window, so the styles are those that apply at the frame's size and
        // not at the size of the page around it.
        const style = (selector: string) => page.defaultView?.getComputedStyle(one(selector));
        page.body.insertAdjacentHTML("beforeend", SAMPLE_TITLE);
        // Hidden elements can measure as empty boxes, which would make the overlap tests
        // meaningless.
        for (const selector of ["#hud", "#tframe"]) one(selector).classList.remove("hidden");
        one("#labels").innerHTML = SAMPLE_LABEL;
        one("#tframe .tname").textContent = "Goblin";

        const [frame, menu, map] = [box("#tframe"), box("#menubar"), box("#mapwrap")];
        // Two boxes are apart as soon as one lies wholly beyond an edge of the other. A frame
        // ending at 300 and a menu starting at 320 pass, even if they share the same height on
        // screen.
        const apart =
          frame.right <= menu.left || menu.right <= frame.left || frame.bottom <= menu.top || menu.bottom <= frame.top;
        a.ok(apart, `${where}: quadro do alvo fora do menu`);
        a.ok(frame.right <= map.left || frame.top >= map.bottom, `${where}: quadro do alvo fora do minimapa`);
        if (phone) {
          for (const id of BUTTONS) {
            const { width: w, height: h } = box(`#${id}`);
            a.ok(Math.min(w, h) >= 44, `${where}: ${id} ${w}×${h}`);
          }
          // Treats each button as a circle, with the radius taken from half its width; the
          // vertical centre uses the width too, so the buttons are assumed to be as tall as they
          // are wide.
          const circles = [...BUTTONS, "ab1", "ab2", "ab3", "ab4", "ab5"].map((id) => {
            const { left, top, width: w } = box(`#${id}`);
            return { id, x: left + w / 2, y: top + w / 2, r: w / 2 };
          });
          circles.forEach((one, i) => {
            for (const other of circles.slice(i + 1)) {
              const distance = Math.hypot(one.x - other.x, one.y - other.y);
              // One pixel of overlap is allowed for rounding: two buttons 44 wide need centres at
              // least 43 apart.
              a.ok(distance >= one.r + other.r - 1, `${where}: ${one.id} sobre ${other.id}`);
            }
          });
          a.ok(box("#btn-tab").top >= box("#infoline").bottom, `${where}: próximo alvo abaixo da hora`);
        }
        // The fallback of 0 makes a missing style fail the test, just as 999 does for the banner
        // below.
        for (const selector of READABLE)
          a.ok(Number.parseFloat(style(selector)?.fontSize ?? "0") >= 11, `${where}: fonte de ${selector}`);
        // The banner has to start in the top quarter: at a height of 360, no lower than 90.
        a.ok(Number.parseFloat(style("#banner")?.top ?? "999") <= height / 4, `${where}: faixa fora do centro`);
        const preview = box("#tprev");
        // The hint must end within the last 30 px of the preview, or below it.
        a.gt(box("#tprev .dollhint").bottom, preview.bottom - 30, `${where}: dica no pé do boneco`);
      });
    }
    // The browser's bars take height away, so the button column comes closer to the map. A button
    // passes if it starts below the map and the clock or ends to the left of them.
    for (const size of IN_BROWSERS)
      await inBareFrame("#hud", size, (page) => {
        const box = (selector: string) => mustFind(page, selector).getBoundingClientRect();
        for (const id of [...BUTTONS, "ab1", "ab2", "ab3", "ab4", "ab5"]) {
          const button = box(`#${id}`);
          for (const other of [box("#mapwrap"), box("#infoline")])
            a.ok(button.top >= other.bottom || button.right <= other.left, `${size.join("×")}: ${id} fora do minimapa`);
        }
      });
  },
);

check(302, "faixa da região: não aparece em combate nem com alvo, e some se a luta começar (B6)", (a, d) => {
  const { g } = d;
  const shown = () => find("#banner")?.classList.contains("show");
  // A banner is accepted when there is neither combat nor a target. Both are cleared first, then
  // tested one at a time.
  g.inCombatT = 0;
  g.target = null;
  a.eq(g.ui.areaBanner("Montes de Ferro"), true, "sem luta: aceita");
  a.ok(shown(), "faixa na tela");
  // Combat begins while the banner is still up, so the HUD update has to take it down, not merely
  // refuse the next one.
  g.inCombatT = 6;
  showHud(d);
  a.ok(!shown(), "some quando a luta começa");
  a.eq(g.ui.areaBanner("Bosque Verdejante"), false, "em combate: recusa");
  // Combat is over again, which leaves the target as the reason for the refusal below.
  g.inCombatT = 0;
  openField(d, 20);
  target(d, "goblin", 4, 60);
  a.eq(g.ui.areaBanner("Bosque Verdejante"), false, "com alvo: recusa");
  g.target = null;
  a.eq(g.ui.areaBanner("Bosque Verdejante"), true, "sem alvo: aceita");
});

check(
  401,
  "log fixo: sempre aberto, mesma altura, 50 linhas com rolagem, a última em destaque; o × vira um ícone",
  (a, d) => {
    const hud = wholeHud(d);
    // Anything but "0", including no stored value, counts as open when the player's choice is put
    // back at the end.
    const before = readStored("tessmar_log");
    onEnd(() => hud.setLogOpen(before !== "0", true));
    hud.setLogOpen(true, true);
    const [log, box, button] = [find("#log"), find("#logbox"), find("#btn-log")];
    if (!log || !box || !button) throw new Error("o log não existe");
    log.innerHTML = "";
    d.step(0.1);
    const height = () => Math.round(log.getBoundingClientRect().height);
    const empty = height();
    a.ok(empty > 40 && getComputedStyle(box).display !== "none", `log vazio aberto: ${empty} px`);
    hud.log("uma linha");
    a.eq(height(), empty, "mesma altura com uma linha");
    // With the line before it this makes 71 lines, of which the newest 50 must stay.
    for (let i = 0; i < 70; i++) hud.log(`linha de teste ${i}`);
    a.eq(height(), empty, "mesma altura cheio");
    a.eq(log.children.length, 50, "50 linhas");
    a.gt(log.scrollHeight, log.clientHeight + 20, "rola");
    // Two pixels of slack, because scrollTop can be fractional while the other two values are
    // rounded.
    a.ok(log.scrollTop + log.clientHeight >= log.scrollHeight - 2, "mostra o fim");
    const [previous, last] = [...log.children].slice(-2).map((line) => getComputedStyle(line));
    a.gt(Number(last?.opacity), Number(previous?.opacity), "última linha em destaque");
    a.ok(Number(last?.fontWeight) >= 600, "última linha em negrito");
    // Imitates someone reading old lines; a new one must not pull the view down.
    log.scrollTop = 0;
    hud.log("linha nova");
    a.eq(log.scrollTop, 0, "quem lê o começo não é levado ao fim");

    find("#logclear")?.click();
    a.eq(getComputedStyle(box).display, "none", "× fecha");
    a.ok(!button.classList.contains("hidden"), "e vira um ícone");
    a.eq(readStored("tessmar_log"), "0", "guardado");
    hud.log("chegou mensagem");
    a.ok(button.classList.contains("novo"), "ícone avisa mensagem nova");
    const [icon, frame] = [button.getBoundingClientRect(), find("#pframe")?.getBoundingClientRect() ?? new DOMRect()];
    a.ok(icon.top >= frame.bottom && icon.left < frame.left + 30, "ícone sob o retrato");
    button.click();
    a.ok(getComputedStyle(box).display !== "none" && button.classList.contains("hidden"), "ícone reabre");
  },
);

check(447, "log guarda o que importa: um ganho por habilidade, recusa uma vez só, história à vista na luta", (a, d) => {
  const hud = wholeHud(d);
  const log = mustFind(document, "#log");
  log.innerHTML = "";
  // Leaves story lines out and joins the rest, so one comparison covers wording, number and order.
  const texts = (): string =>
    [...log.querySelectorAll(".logline:not(.story)")].map((line) => line.textContent).join(" | ");
  // The third message replaces the first where it stood, so Espadas at 30,2 is still listed before
  // Táticas.
  hud.log("Sua habilidade em Espadas subiu para 30,1");
  hud.log("Sua habilidade em Táticas subiu para 20,4");
  hud.log("Sua habilidade em Espadas subiu para 30,2");
  a.eq(
    texts(),
    "Sua habilidade em Espadas subiu para 30,2 | Sua habilidade em Táticas subiu para 20,4",
    "um por habilidade",
  );
  log.innerHTML = "";
  hud.log("Aguarde 2,6s para outra poção.", REFUSAL);
  // Differs from the line before only in its number, yet counts as the same refusal. The two loot
  // lines are identical and both stay, since they are not sent as refusals.
  hud.log("Aguarde 1,4s para outra poção.", REFUSAL);
  hud.log("Você pegou 2x Couro.");
  hud.log("Você pegou 2x Couro.");
  a.eq(texts(), "Aguarde 2,6s para outra poção. | Você pegou 2x Couro. | Você pegou 2x Couro.", "só a recusa se cala");
  // Combat has to be running before the story line is written, because that is when it stays at
  // the bottom while loot messages pour in.
  d.g.markCombat();
  hud.log("Um mapa riscado a carvão", NEWS, true);
  for (let i = 0; i < 9; i++) hud.log(`Você pegou ${i}x Ossos.`);
  a.eq(log.lastElementChild?.textContent, "Um mapa riscado a carvão", "a história fica por último");
});

check(
  407,
  "desktop: 2ª fileira de atalhos na ordem do teclado e mouse sobre monstro mostra o cursor e a plaqueta",
  async (a, d) => {
    const { g } = d;
    onEnd(() => {
      g.hover = null;
    });
    if (innerWidth >= 900 && finePointer()) {
      // The left edges must rise from slot 6 to slot 11. A missing button reads as 0 and breaks
      // the order, unless it is the first.
      const lefts = [6, 7, 8, 9, 10, 11].map((i) => find(`#ab${i}`)?.getBoundingClientRect().left ?? 0);
      a.ok(
        lefts.every((left, i) => i === 0 || left > (lefts[i - 1] ?? 0)),
        `ordem do teclado: ${lefts.map(Math.round)}`,
      );
    } else a.ok(true, "pulado (tela de toque)");

    openField(d, 40);
    const goblin = d.spawn("goblin", 14);
    // Keeps the goblin calm and without a target, so that it is still where the screen point was
    // worked out.
    Object.assign(goblin, { state: "idle", aggressive: false, target: null });
    goblin.status.para = 99;
    g.target = null;
    d.step(0.3);
    await waitFrames(2);
    // Cloned because project overwrites the vector it is called on, and the goblin's real position
    // must not change.
    const at = goblin.pos.clone();
    // Aims at the middle of the body: a height of 4 raises the point by 2.
    at.y += (goblin.model.height ?? 4) / 2;
    at.project(g.camera);
    // Turns projected coordinates, which run from -1 to 1, into pixels, with y flipped because the
    // screen counts downwards. On 1280×800, 0.5 and 0.5 become 960 and 200.
    const [x, y] = [((at.x + 1) / 2) * innerWidth, ((1 - at.y) / 2) * innerHeight];
    a.eq(g.hoverAt(x, y), "atk", "cursor de ataque");
    a.ok(g.hover === goblin, "o goblin sob o mouse");
    const away = groundDist(goblin.pos, g.pos);
    a.ok(
      g.labels([]).some((label) => label.key === `m${goblin.id}`),
      `plaqueta a ${away.toFixed(1)} m`,
    );
    await sleep(120);
    const canvas = find("#gl");
    const mouse = { pointerType: "mouse" };
    canvas?.dispatchEvent(pointer("pointermove", x, y, mouse));
    a.ok(document.body.classList.contains("cur-atk"), "cursor de espada");
    a.ok(!g.hoverAt(5, 5), "no céu: nada");
    canvas?.dispatchEvent(pointer("pointerleave", x, y, mouse));
    a.ok(!document.body.classList.contains("cur-atk") && !g.hover, "mouse fora: cursor comum");
    d.clearArea(40);
  },
);

check(403, 'placa "E Desmontar" só nos primeiros 4 s depois de montar (no PC)', (a, d) => {
  const { g } = d;
  d.tp(-30, 40);
  d.clearArea(30);
  const horse = ownPet(d, "cavalo", 1.5);
  // Dismounts first, so that the horse is not removed from under its rider.
  onEnd(() => {
    if (g.mount) g.dismount();
    d.remove(horse);
  });
  const plate = find("#eplate");
  g.mountPet(horse);
  d.step(0.3);
  showHud(d);
  a.eq(g.interactable?.kind, "dismount", "E desmonta");
  a.ok(!plate?.classList.contains("hidden") && plate?.textContent?.includes("Desmontar"), "placa visível");
  // Twenty steps of 0.25 s add 5 s to the 0.3 s above, well past the 4 s limit. The plate has to
  // go, while E keeps its action.
  for (let i = 0; i < 20; i++) d.step(0.25);
  showHud(d);
  a.ok(plate?.classList.contains("hidden"), "placa some");
  a.eq(g.interactable?.kind, "dismount", "E ainda desmonta");
});
