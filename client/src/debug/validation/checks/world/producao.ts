import { ITEMS, RECIPES, recipeFor, SKILLS, STATIONS } from "../../../../data/index";
import { find, wholeHud } from "../../fixtures/page";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("producao");
const rule = checksOf("producao", { headless: true });

const MASTER_TOOLS = ["grimorio_5", "martelo_ferreiro_5", "serrote_5", "tesoura_5"];

rule(97, "receitas sem ferramenta faltando: todas produzem o item (skill 120, sorte)", async (a, d) => {
  const { g } = d;
  for (const skill of Object.keys(SKILLS)) g.state.skillMax[skill] = 120;
  d.skills(120);
  d.stat("int", 120);
  d.learn("all");
  const failed: string[] = [];
  await d.withRng("lucky", () => {
    for (const recipe of RECIPES) {
      d.clearInv();
      d.full();
      for (const tool of MASTER_TOOLS) d.give(tool);
      for (const [id, n] of Object.entries(recipeFor(recipe, "ferro").ins)) d.give(id, n);
      const [item, count] = recipe.out;
      const before = g.countItem(item);
      if (!g.craft(recipe.id, "ferro") || g.countItem(item) < before + count) failed.push(recipe.id);
    }
  });
  a.eq(failed.join(), "", "receitas que falharam");
});

rule(98, "metal colorido gera item tingido com bônus", async (a, d) => {
  const { g } = d;
  g.state.skillMax.ferraria = 120;
  d.skill("ferraria", 120);
  const recipe = RECIPES.find(({ metal, out }) => metal && ITEMS[out[0]]?.type === "weapon");
  a.ok(recipe, "receita com metal");
  if (!recipe) return;
  const made = () => g.state.inv.find(({ id, mat }) => id === recipe.out[0] && mat === "valorita");
  const forge = () => {
    for (const [id, n] of Object.entries(recipeFor(recipe, "valorita").ins)) d.give(id, n);
    return d.withRng("lucky", () => g.craft(recipe.id, "valorita"));
  };
  await forge();
  a.ok(!made(), "sem martelo T5 não forja valorita (T5)");
  d.give("martelo_ferreiro_5");
  await forge();
  a.ok(made(), "item de valorita");
  a.ok(made()?.by, "assinatura do criador");
});

rule(99, "falha na criação perde parte dos materiais", async (a, d) => {
  const { g } = d;
  d.skill("ferraria", 0);
  d.clearInv();
  d.give("lingote_ferro", 10);
  await d.withRng("unlucky", () => g.craft("r_larga"));
  a.lt(g.countItem("lingote_ferro"), 10, "perdeu");
  a.gt(g.countItem("lingote_ferro"), 0, "não perdeu tudo");
  a.eq(g.countItem("espada_larga"), 0, "nada feito");
});

check(100, "estações de trabalho existem no mundo e abrem o painel", (a, d) => {
  const { g } = d;
  const hud = wholeHud(d);
  const stands = (id: string): boolean => g.world.stations.some((station) => station.id === id);
  onEnd(() => {
    hud.closePanel();
    g.travel("vale");
  });
  for (const [id, { area, ilha }] of Object.entries(STATIONS)) {
    if (!area && !ilha) a.ok(stands(id), `estação: ${id}`);
    if (id === "vendedor" || id === "santuario") continue;
    hud.openCraft(id);
    a.ok(find("#panel")?.classList.contains("hidden") === false, `painel: ${id}`);
    hud.closePanel();
  }
  for (const [id, { area }] of Object.entries(STATIONS)) {
    if (!area) continue;
    g.travel(area);
    a.ok(stands(id), `estação de ${area}: ${id}`);
  }
});
