import { feature } from "../../base/feature";
import { REFUSAL } from "../../base/text-colors";
import { STAT_LABEL } from "../../data/index";
import type { StatKey } from "../../data/types";
import type { Buff } from "../types";

/** Timed changes of attributes. */

const STATS: readonly StatKey[] = ["str", "dex", "int"];
const onWhat = (stat: Buff["stat"]): string => (stat === "all" ? " em todos os atributos" : ` de ${STAT_LABEL[stat]}`);

export const buffOps = feature({
  addBuff(stat: Buff["stat"], amount: number, seconds: number, name: string): boolean {
    const { ui, status } = this;
    const others = status.buffs.filter((buff) => buff.name !== name);
    const buff: Buff = { stat, amt: amount, t: seconds, name };
    const line = `${name}: ${amount > 0 ? "+" : ""}${amount}${onWhat(stat)} por ${seconds}s.`;
    if (!(amount > 0)) {
      status.buffs = [...others, buff];
      ui.log(line, "#6ad0ff");
      return true;
    }
    const { win, lose } = this.buffCheck(stat, amount, name);
    if (!win.length) {
      status.buffs = others;
      ui.log(this.buffMsg(name, lose), REFUSAL);
      return false;
    }
    const beaten = (old: Buff): boolean => old.amt > 0 && old.amt <= amount && (stat === "all" || old.stat === stat);
    status.buffs = [...others.filter((old) => !beaten(old)), buff];
    ui.log(line, "#6ad0ff");
    if (lose.length) ui.log(this.buffMsg(name, lose).replace("não somou", "não somou em parte"), REFUSAL);
    return true;
  },

  /** Which attributes a buff would raise, and which already have as much. */
  buffCheck(stat: Buff["stat"], amount: number, name: string): { win: StatKey[]; lose: [StatKey, number][] } {
    const win: StatKey[] = [];
    const lose: [StatKey, number][] = [];
    for (const key of stat === "all" ? STATS : [stat]) {
      let best = 0;
      for (const buff of this.status.buffs)
        if (buff.name !== name && buff.amt > best && (buff.stat === key || buff.stat === "all")) best = buff.amt;
      if (amount > best) win.push(key);
      else lose.push([key, best]);
    }
    return { win, lose };
  },

  buffMsg(name: string, lose: readonly (readonly [StatKey, number])[]): string {
    const held = lose.map(([key, best]) => `${STAT_LABEL[key]} já tem +${best}`).join(", ");
    return `${name} não somou: ${held} (vale só o maior efeito por atributo).`;
  },
});
