import { SEED_DROP } from "../../../../data/index";
import { inIlha } from "../../../../island/rules/layout";
import { checksOf } from "../../registry";

const check = checksOf("ilha");

/** Recipe, its inputs, and what comes of it. */
const FARM_DISHES = [
  ["r_fiar", { la: 2 }, "tecido", 3],
  ["r_pao_leite", { farinha: 2, leite: 1 }, "pao", 3],
  ["r_torta_ovo", { farinha: 1, carne_crua: 2, ovo: 1 }, "torta_carne", 2],
  ["r_pviag_ovo", { farinha: 2, sal_cinza: 1, ovo: 1, leite: 1 }, "pao_viagem", 3],
] as const;

check(
  377,
  "receitas novas: fiar a lã (2 → 3 tecidos), pão com leite (3), torta com ovo (2), pão de viagem com ovo e leite (3, sem o sal de cinza não sai); sementes e mudas na coleta do mundo",
  async (a, d) => {
    const { g } = d;
    d.skills(100);
    const make = (recipe: string, goods: object): Promise<boolean> => {
      d.clearInv();
      for (const [id, n] of Object.entries(goods)) d.give(id, n as number);
      return d.withRng("lucky", () => g.craft(recipe));
    };
    for (const [recipe, goods, item, count] of FARM_DISHES) {
      await make(recipe, goods);
      a.eq(g.countItem(item), count, recipe);
    }
    a.ok(!(await make("r_pviag_ovo", { farinha: 2, ovo: 1, leite: 1 })), "sem sal de cinza não sai");

    d.clearInv();
    const bush = g.world.nodes.find(({ kind, x, charges }) => kind === "herb_red" && !inIlha(x) && charges > 0);
    a.ok(bush, "moita de erva vermelha");
    if (!bush) return;
    d.tp(bush.x + 1.4, bush.z);
    d.clearArea(6);
    g.faceTo(bush);
    await d.withRng("lucky", async () => {
      d.interact();
      await d.stepUntil(() => g.countItem("erva_vermelha") > 0, 6);
    });
    g.cancelAction();
    a.gt(g.countItem("semente_erva_vermelha"), 0, "semente junto");
    const cuttings = ["muda_alho", "muda_ginseng", "muda_mandragora", "muda_erva_moura"];
    a.ok(
      cuttings.some((id) => g.countItem(id) > 0),
      "e uma muda",
    );
    a.eq(SEED_DROP.trigo, 0.1, "semente de trigo");
    a.eq(SEED_DROP.erva, 0.05, "semente de erva");
  },
);
