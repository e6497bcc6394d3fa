import { groundDist } from "../../../../base/distance";
import { readStored, removeStored, writeStored } from "../../../../base/storage";
import { QUESTS, VENDORS } from "../../../../data/index";
import type { VendorDef } from "../../../../data/types";
import type { Npc } from "../../../../game/types";
import { ICONS, type IconKey } from "../../../../ui/icons/icon-set";
import { npcIconAtlas } from "../../../../ui/signs/atlas";
import { NPC_ICON_LAYOUT } from "../../../../ui/signs/layer";
import { NPC_ROLES, npcIconsEnabled, roleOfVendor, setNpcIconsEnabled } from "../../../../ui/signs/roles";
import type { DebugApi } from "../../../types";
import { keepCounters, renderCounters } from "../../fixtures/budget";
import { find, wholeHud } from "../../fixtures/page";
import { waitFrames } from "../../fixtures/wait";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("npcicones");

/** Stands on the square with the signs painted and switched on. */
async function onSquare(d: DebugApi, x = 2, z = 0, clear = 30): Promise<void> {
  await npcIconAtlas().ready;
  setNpcIconsEnabled(true);
  d.tp(x, z);
  d.clearArea(clear);
  d.step(0.1);
}

const villagers = ({ g }: DebugApi): Npc[] => g.npcs.filter(({ pos }) => groundDist(pos, { x: 0, z: 0 }) < 34);

const SERVICES = {
  ...{ bank: "banco", quests: "contratos", consign: "consignacao", viagem: "viagem", bruna: "ferreiro" },
  ...{ rui: "estabulo", tobias: "mercador", selene: "arcano", lia: "arquiteto" },
};

check(
  82,
  "todo NPC com papel tem indicador; sem papel (guarda), nenhum; o papel vem do campo role (NPC novo ganha sozinho)",
  async (a, d) => {
    const { g } = d;
    await onSquare(d);
    const layer = g.npcIcons!;
    const { tiles } = npcIconAtlas();
    a.ok(layer?.mesh.parent === g.scene && layer.mesh.visible, "malha dos indicadores na cena");
    const working = villagers(d).filter(({ role }) => role);
    a.ok(working.length >= 9, `NPCs da vila com papel: ${working.length}`);
    const guards = g.npcs.filter(({ name }) => name === "Guarda");
    a.ok(guards.length >= 2 && guards.every(({ role }) => !role), "os guardas ficam sem papel");
    for (const { name, role } of working)
      a.ok(NPC_ROLES[role!] && ICONS[`npc_${role}` as IconKey], `${name}: papel ${role} com desenho`);
    for (const [vendor, role] of Object.entries(SERVICES)) {
      const person = g.npcs.find((npc) => npc.vendor === vendor);
      a.eq(person?.role, role, `atendimento ${vendor}`);
      a.eq(roleOfVendor(vendor), role, `atendimento ${vendor}`);
    }
    const vendors = VENDORS as Record<string, VendorDef>;
    try {
      vendors.__npct = { name: "Teste", desc: "", stock: [] };
      a.eq(roleOfVendor("__npct"), "mercador", "ficha de vendedor sem role = mercador");
    } finally {
      delete vendors.__npct;
    }
    a.eq(roleOfVendor(null), null, "sem atendimento, sem papel");

    const isNear = ({ pos }: Npc) => groundDist(pos, g.pos) <= NPC_ICON_LAYOUT.near;
    for (const npc of working.filter(isNear)) a.ok(layer.shown.includes(npc), `${npc.name} com indicador`);
    for (const npc of g.npcs.filter(({ role }) => !role)) a.ok(!layer.shown.includes(npc), `${npc.name} sem indicador`);
    a.eq(layer.mesh.geometry.instanceCount, layer.shown.length, "uma instância por NPC mostrado");

    const made = [
      g.mkNPC("Banqueiro de Teste", 4, 2, 0, {}, null, null, "bank"),
      g.mkNPC("Sentinela de Teste", 5, 2, 0, {}, null, null, null),
      g.mkNPC("Curandeira de Teste", 6, 2, 0, {}, null, null, null, "santuario"),
    ];
    const [banker, sentry, healer] = made as [Npc, Npc, Npc];
    onEnd(() => {
      for (const npc of made) npc.model.root.removeFromParent();
      g.npcs = g.npcs.filter((npc) => !made.includes(npc));
    });
    d.step(0.1);
    a.eq(banker.role, "banco", "papel do banqueiro novo");
    const shown = made.map((npc) => layer.shown.includes(npc));
    a.eq(shown.join(), "true,false,true", "novo com papel aparece; sem papel, não");
    const tile = layer.aInfo[4 * layer.shown.indexOf(healer)];
    a.eq(tile, tiles.santuario, "papel explícito (9º argumento) escolhe a casa do atlas");
    a.ok(!sentry.role, "sentinela sem papel");

    const merchant = g.npcs.find(({ vendor }) => vendor === "tobias")!;
    const opacityFrom = (far: number): number | undefined => {
      d.tp(merchant.pos.x + far, merchant.pos.z);
      d.step(0.1);
      const i = layer.shown.indexOf(merchant);
      return i < 0 ? undefined : layer.aInfo[4 * i + 1];
    };
    const faded = opacityFrom(NPC_ICON_LAYOUT.near + 5) ?? 0;
    a.ok(faded > 0 && faded < 1, "entre 36 e 46 m: esmaecido");
    a.eq(opacityFrom(NPC_ICON_LAYOUT.far + 4), undefined, "além de 46 m: some");
  },
);

check(83, "contratos: o selo acende com contrato ou história a oferecer, e apaga sem nada", async (a, d) => {
  const { g } = d;
  await onSquare(d, -3, 5, 20);
  const layer = g.npcIcons!;
  const { tiles } = npcIconAtlas();
  const log = g.quests();
  const { offers, active, refreshT } = log;
  onEnd(() => Object.assign(log, { offers, active, refreshT }));
  const look = (): void => {
    layer.litT = 0;
    d.step(0.05);
  };
  const seal = () => layer.aInfo[4 * layer.shown.findIndex(({ role }) => role === "contratos")];
  log.offers = [QUESTS.coelhos ? "coelhos" : Object.keys(QUESTS)[0]!];
  log.active = [];
  look();
  a.ok(layer.lit.contratos, "aceso com contrato oferecido");
  a.eq(seal(), tiles.contratos_lit, "casa do selo aceso");

  log.offers = [];
  log.refreshT = 9999;
  const own = g as Partial<typeof g>;
  own.chainOffers = () => [];
  onEnd(() => delete own.chainOffers);
  look();
  a.ok(!layer.lit.contratos, "apagado sem nada a oferecer");
  a.eq(seal(), tiles.contratos, "casa do selo apagado");
  const hud = wholeHud(d);
  hud.drawMinimap();
  const mark = hud.mmMarks.find(({ role }) => role === "contratos");
  a.ok(mark && !mark.lit, "minimapa também apagado");
});

/** Mean difference between two pictures of the same place. */
function difference(one: ImageData, other: ImageData): number {
  let sum = 0;
  for (let i = 0; i < one.data.length; i++) sum += Math.abs(one.data[i]! - other.data[i]!);
  return sum / one.data.length;
}

check(
  84,
  "minimapa: ícone de cada papel no lugar certo, sem se cobrirem na vila; santuário; mapa da área",
  async (a, d) => {
    const { g } = d;
    await onSquare(d);
    const hud = wholeHud(d);
    hud.drawMinimap();
    const marks = [...hud.mmMarks];
    const { x, z } = g.pos;
    const inReach = ({ role, pos }: Npc) => role && Math.abs(pos.x - x) <= 60 && Math.abs(pos.z - z) <= 60;
    const people = g.npcs.filter(inReach);
    a.ok(people.length >= 9, `NPCs com papel no alcance: ${people.length}`);
    for (const { name, pos } of people) {
      const mark = marks.find((one) => one.name === name && one.x === pos.x && one.z === pos.z);
      a.ok(mark, `${name} no minimapa`);
      if (!mark) continue;
      a.near(mark.px, 75 + ((pos.x - x) / 60) * 75, 0.01, `${name}: x no minimapa`);
      a.near(mark.py, 75 + ((pos.z - z) / 60) * 75, 0.01, `${name}: y no minimapa`);
      const moved = Math.hypot(mark.sx - mark.px, mark.sy - mark.py);
      a.lt(moved, 15, `${name}: ícone perto do lugar (${moved.toFixed(1)} px)`);
    }
    marks.forEach((one, i) => {
      for (const other of marks.slice(i + 1)) {
        const apart = Math.hypot(one.sx - other.sx, one.sy - other.sy);
        a.ok(apart >= 13.5, `${one.name} e ${other.name} não se cobrem (${apart.toFixed(1)} px)`);
      }
    });
    a.ok(
      marks.some(({ role }) => role === "santuario") && marks.every(({ role }) => role),
      "santuário da vila no minimapa",
    );
    a.ok(!marks.some(({ name }) => name === "Guarda"), "guarda sem ícone");

    const patches = () =>
      marks.map(({ sx, sy }) => hud.mctx!.getImageData(Math.round(sx) - 4, Math.round(sy) - 4, 9, 9));
    const signed = patches();
    setNpcIconsEnabled(false);
    hud.drawMinimap();
    a.eq(hud.mmMarks.length, 0, "desligado: nenhum ícone");
    const bare = patches();
    setNpcIconsEnabled(true);
    hud.drawMinimap();
    marks.forEach(({ name }, i) => {
      a.gt(difference(signed[i]!, bare[i]!), 6, `${name}: ícone desenhado no minimapa`);
    });

    g.ui.openPanel("map");
    const townOnMap = (): ImageData => {
      hud.drawBigMap();
      return (find("#bigmap") as HTMLCanvasElement).getContext("2d")!.getImageData(216, 216, 80, 80);
    };
    const withSigns = townOnMap();
    setNpcIconsEnabled(false);
    const without = townOnMap();
    setNpcIconsEnabled(true);
    g.ui.closePanel();
    a.gt(difference(withSigns, without), 4, "mapa do vale com os ícones da vila");
  },
);

check(
  85,
  "regiões e masmorra: Mestre, mercador e banqueiro do posto com indicador e no minimapa; santuário da masmorra",
  async (a, d) => {
    const { g } = d;
    await npcIconAtlas().ready;
    setNpcIconsEnabled(true);
    const hud = wholeHud(d);
    const arrive = async (to: string, area: string | null = null): Promise<void> => {
      await g.travel(to, area);
      d.clearArea(30);
      d.step(0.1);
      hud.drawMinimap();
    };
    try {
      await arrive("posto", "ash");
      for (const role of ["viagem", "mercador", "banco"]) {
        const person = g.npcs.find((npc) => npc.area === "ash" && npc.role === role);
        a.ok(person, `Cinzaterra: ${role}`);
        if (!person) continue;
        a.ok(g.npcIcons?.shown.includes(person), `${person.name} com indicador`);
        const marked = hud.mmMarks.some((mark) => mark.name === person.name && mark.role === role);
        a.ok(marked, `${person.name} no minimapa`);
      }
      g.ui.openPanel("map");
      hud.drawBigMap();
      g.ui.closePanel();
      a.ok(true, "mapa da região desenha");
      await arrive("covas");
      a.eq(g.world.mapFor(g.pos.x)?.key, "covas", "dentro da masmorra");
      a.ok(
        hud.mmMarks.some(({ role }) => role === "santuario"),
        "santuário da masmorra no minimapa",
      );
    } finally {
      await g.travel("vale");
      d.restoreArea();
    }
  },
);

const KEY = "tessmar_npcicones";

check(86, `opção "Mostrar ícones dos NPCs": ligada por padrão, salva, desliga indicador e minimapa`, async (a, d) => {
  const { g } = d;
  await npcIconAtlas().ready;
  d.tp(2, 0);
  d.clearArea(30);
  const before = readStored(KEY);
  onEnd(() => {
    g.ui.closePanel();
    setNpcIconsEnabled(true);
    if (before === null) removeStored(KEY);
    else writeStored(KEY, before);
  });
  setNpcIconsEnabled(true);
  removeStored(KEY);
  a.ok(readStored(KEY) !== "0", "sem escolha salva = ligada");
  g.ui.openPanel("settings");
  const box = find("#setnpcic") as HTMLInputElement | null;
  a.ok(box?.checked, "caixa nas configurações, marcada");
  const tick = (on: boolean): void => {
    box!.checked = on;
    box!.dispatchEvent(new Event("change"));
    d.step(0.05);
  };
  const layer = g.npcIcons!;
  tick(false);
  a.ok(!npcIconsEnabled(), "desligou");
  a.eq(readStored(KEY), "0", "salvo");
  a.ok(!layer.mesh.visible && !layer.shown.length, "sem indicador");
  const hud = wholeHud(d);
  hud.drawMinimap();
  a.eq(hud.mmMarks.length, 0, "sem ícone no minimapa");
  tick(true);
  a.ok(layer.mesh.visible && layer.shown.length, "religou");
});

check(
  87,
  "custo: todos os indicadores numa chamada de desenho, uma textura só",
  async (a, d) => {
    const { g } = d;
    await onSquare(d);
    const { renderer } = window.__tessmar;
    // Bodies that come into view bring their pictures along, some in each frame.
    for (let seen = -1; seen !== renderer.info.memory.textures; await waitFrames(4))
      seen = renderer.info.memory.textures;
    const layer = g.npcIcons!;
    const { textures } = renderer.info.memory;
    a.ok(layer.shown.length >= 9, `${layer.shown.length} indicadores na vila`);
    keepCounters();
    const calls = async (): Promise<number> => {
      await waitFrames(2);
      return renderCounters(d).calls;
    };
    const withSigns = await calls();
    layer.atlas.painted = false; // the game itself shows the mesh again with every frame
    onEnd(() => {
      layer.atlas.painted = true;
    });
    const without = await calls();
    layer.atlas.painted = true;
    await waitFrames(2);
    a.ok(withSigns - without < 3, `chamadas com os ícones: ${withSigns}, sem: ${without}`);
    a.eq(renderer.info.memory.textures, textures, "nenhuma textura nova por quadro");
    a.eq(g.scene.children.filter(({ name }) => name === "npcicones").length, 1, "uma malha só para todos");
  },
  { draws: true },
);
