import { ITEMS, MONSTERS, QUESTS, RECIPES } from "../../../../data/index";
import { checksOf } from "../../registry";

const check = checksOf("missoes");

check(211, "dados: contratos com alvos/itens válidos e recompensas", (a) => {
  for (const [id, quest] of Object.entries(QUESTS)) {
    a.ok(quest.name && quest.desc, `${id}: texto`);
    a.ok(quest.tier >= 1 && quest.tier <= 5, `${id}: tier`);
    a.gt(quest.n, 0, `${id}: quantidade`);
    a.gt(quest.gold, 0, `${id}: ouro`);
    if (quest.kind === "kill") {
      a.ok(quest.targets?.length, `${id}: alvos`);
      for (const target of quest.targets ?? []) a.ok(MONSTERS[target], `${id}: alvo ${target}`);
    } else {
      a.ok(quest.kind === "deliver" || quest.kind === "craft", `${id}: tipo`);
      a.ok(ITEMS[quest.item_id ?? ""], `${id}: item`);
    }
    if (quest.kind === "craft") {
      a.ok((quest.mt ?? 0) >= 1 && (quest.mt ?? 0) <= 5, `${id}: material`);
      a.ok(
        RECIPES.some((recipe) => recipe.out[0] === quest.item_id),
        `${id}: encomenda de item criável`,
      );
    }
    const reward = quest.item && [quest.item].flat()[0];
    if (reward) a.ok(ITEMS[String(reward)], `${id}: recompensa ${reward}`);
  }
  const easy = (kind: string) => Object.values(QUESTS).some((quest) => quest.tier === 1 && quest.kind === kind);
  a.ok(easy("kill") && easy("deliver"), "iniciante tem caça e entrega");
});
