import { feature } from "../../base/feature";
import { recommendedCircle } from "../../combat/rules/magic";
import { SPELLS } from "../../data/index";

/** Circles whose scrolls the town's mage sells. */
const SOLD_CIRCLES = 4;

export const mageHintOps = feature({
  /** Says once for each circle that it would teach more than the one of the spell just cast. */
  magoDica(circle: number): void {
    const { state } = this;
    const magic = this.skill("magia");
    const best = recommendedCircle(magic);
    state.dicaMago ??= {};
    if (circle >= best || state.dicaMago[best]) return;
    state.dicaMago[best] = 1;

    const damaging = Object.values(SPELLS).filter((spell) => spell.c === best && spell.kind === "dmg");
    const names = damaging
      .slice(0, 2)
      .map((spell) => spell.name)
      .join(" ou ");
    const known = state.spells.some((id) => (SPELLS[id]?.c ?? 0) >= best);
    const where = best <= SOLD_CIRCLES ? "estão com a Maga Selene, na vila" : "saem de monstros mais fortes";
    this.ui.log(
      `Dica do Mago: com Magia ${Math.floor(magic)}, o ${best}º círculo ensina bem mais que o ${circle}º — treine no ${best}º círculo${names && ` (${names})`}.${known ? "" : ` Os pergaminhos ${where}; aprenda-os no grimório.`}`,
      "#c8b0ff",
    );
  },
});
