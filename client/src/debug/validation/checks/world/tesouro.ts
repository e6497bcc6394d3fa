import { VALLEY_HALF } from "../../../../world/terrain/bands";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("tesouro", { headless: true });

check(107, "decifrar mapa, cavar, baú e guardiões", async (a, d) => {
  const { g } = d;
  d.skills({ cartografia: 100, mineracao: 100 });
  d.give("mapa_1");
  d.give("picareta");
  d.god(true);
  onEnd(() => d.god(false));
  const map = () => g.state.inv.find(({ id }) => id === "mapa_1");
  await d.withRng("seed:11", () => {
    for (let i = 0; i < 10 && !map()?.decoded; i++) g.decodeMap(g.state.inv.findIndex(({ id }) => id === "mapa_1"));
  });
  const { decoded, x = Number.NaN, z = Number.NaN } = map() ?? {};
  a.ok(decoded, "decifrado");
  a.ok(Math.abs(x) < VALLEY_HALF && Math.abs(z) < VALLEY_HALF, `dentro do mundo: ${x}, ${z}`);
  d.tp(x + 1, z);
  d.clearArea(30);
  a.eq(d.interact()?.kind, "dig", "opção cavar");
  const findChest = () => g.corpses.find(({ type }) => type === "chest");
  await d.stepUntil(findChest, 8);
  const chest = findChest();
  a.ok(chest, "baú");
  a.ok(chest && chest.items.length > 0 && chest.gold > 0, "conteúdo");
  const guards = g.creatures.filter(({ target }) => target === g.me);
  a.gt(guards.length, 0, "guardiões");
  for (const guard of guards) d.remove(guard);
  if (chest) g.removeCorpse(chest);
});
