/*
 * Checks that hiding ends when it is broken off directly, or by a step taken with too little
 * skill, each time after a lucky attempt has hidden the hero.
 */
import { openField } from "../../fixtures/field";
import { checksOf } from "../../registry";

const check = checksOf("furtividade", { headless: true });

check(93, "esconder-se e ser revelado ao atacar", async (a, d) => {
  const { g } = d;
  openField(d);
  d.skills({ esconder: 100 });
  await d.withRng("lucky", () => g.tryHide());
  a.ok(g.hidden, "escondido");
  g.breakHide();
  a.ok(!g.hidden, "revelado");
});

check(94, "andar escondido com Furtividade baixa revela", async (a, d) => {
  const { g } = d;
  d.skills({ esconder: 100, furtividade: 0 });
  await d.withRng("lucky", () => g.tryHide());
  a.ok(g.hidden, "escondido");
  // Lowered only after hiding has succeeded at 100.
  d.skill("esconder", 10);
  g.stealthStep();
  a.ok(!g.hidden, "revelado pelo passo");
});
