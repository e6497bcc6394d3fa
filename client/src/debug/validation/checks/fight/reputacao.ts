/*
 * Checks how deeds change the hero's standing, and that the town guard acts on it. Both checks
 * alter the game state directly and read the outcome.
 */
import { openField } from "../../fixtures/field";
import { checksOf } from "../../registry";

const check = checksOf("reputacao", { headless: true });

check(121, "criminoso (cinza), assassino (vermelho) e guarda na vila", (a, d) => {
  const { g } = d;
  d.tp(-40, 60);
  a.eq(g.notoriety(), "b", "inocente");
  g.becomeCriminal("teste");
  a.eq(g.notoriety(), "g", "criminoso");
  g.state.murders = 5;
  a.eq(g.notoriety(), "r", "assassino");
  // Only the murder count is withdrawn; the crime declared earlier is what the hero carries into
  // town.
  g.state.murders = 0;
  d.tp("town");
  d.step(3);
  a.ok(g.state.ghost || g.dyingT > 0, "guarda executou");
});

check(122, "karma cai ao matar inocentes e fama sobe com monstros", (a, d) => {
  const { g } = d;
  openField(d);
  const { karma } = g.state;
  d.spawn("coelho", 2, { passive: true }).die(g.me);
  a.lt(g.state.karma, karma, "karma");
  // Read again after the rabbit's death, so only the orc counts.
  const { fame } = g.state;
  d.spawn("orc", 2, { passive: true }).die(g.me);
  a.gt(g.state.fame, fame, "fama");
});
