import { feature, fresh, lasting } from "../../base/feature";
import { clamp } from "../../base/numbers";
import { readStored, removeStored, writeStored } from "../../base/storage";
import { decimal } from "../../base/text";
import { NEWS } from "../../base/text-colors";
import {
  SKILL_CAP_TOTAL,
  SKILL_GAIN,
  SKILL_MAX,
  SKILL_STEP,
  SKILLS,
  STAT_CAP_TOTAL,
  STAT_LABEL,
  STAT_MAX,
} from "../../data/index";
import type { Game } from "../game";
import { gainChance, rateChance, rateGain, tenth } from "../rules/skill-gain";
import type { RateConfig, SkillLock, StatKey } from "../types";

const RATE_KEY = "tessmar_rate";

function loadLocalRate(): Required<RateConfig> {
  const stored = Number(readStored(RATE_KEY));
  const rate = stored >= 0.1 && stored <= 100 ? stored : 1;
  return { skillRate: rate, statRate: rate };
}

export const skillOps = feature({
  /** Skill to game-clock second of its last gain, and to the factor on its wait. */
  skillCD: fresh((): Record<string, number> => ({})),
  skillCDm: fresh((): Record<string, number> => ({})),
  /** Training rates: the player's own, and the server's. */
  localCfg: lasting(() => null as Required<RateConfig> | null),
  netCfg: lasting(() => null as RateConfig | null),

  /** One chance to learn from what was done. `factor` above 1 for practice that teaches more. */
  gainSkill(skill: string, difficulty: number, factor = 1): void {
    const def = SKILLS[skill];
    const { skills, locks, skillMax } = this.state;
    const value = skills[skill] ?? 0;
    const cap = skillMax?.[skill] || SKILL_MAX;
    if (!def || value >= cap || (locks[skill] ?? "up") !== "up") return;
    const last = this.skillCD[skill];
    if (last !== undefined && this.clock - last < (value < 70 ? 2 : 5) * (this.skillCDm[skill] ?? 1)) return;

    const rate = this.trainRate("skillRate");
    const { chance, extra } = rateChance(gainChance(value, cap, difficulty, factor * (SKILL_GAIN[skill] ?? 1)), rate);
    if (Math.random() > chance) return;
    const step = Math.max(SKILL_STEP[skill] ?? 0, value < 30 ? 0.2 : 0.1);
    const gain = rate === 1 ? step : rateGain(step, extra);
    if (this.skillTotal() + gain > SKILL_CAP_TOTAL + 1e-6) return;

    this.skillCD[skill] = this.clock;
    if (rate === 1) delete this.skillCDm[skill];
    else this.skillCDm[skill] = gain / step / rate;
    const now = Math.min(cap, tenth(value + gain));
    skills[skill] = now;
    this.ui.log(`Sua habilidade em ${def.name} subiu para ${decimal(now)}`, "#7fd7ff");
    if (Math.floor(now) > Math.floor(value) && Math.floor(now) % 10 === 0) celebrate(this, def.name, Math.floor(now));
    gainStat(this, def.stat);
    this.ui.refresh();
  },

  /** The training rate in force: the server's while it sets one, else this device's. */
  trainRate(kind: "skillRate" | "statRate" = "skillRate"): number {
    this.localCfg ??= loadLocalRate();
    const config = this.net?.connected && this.netCfg ? this.netCfg : this.localCfg;
    const rate = Number(config[kind]);
    return Number.isFinite(rate) && rate > 0 ? rate : 1;
  },

  setLocalRate(value: unknown): number {
    const rate = Math.round(clamp(Number(value) || 1, 0.1, 100) * 100) / 100;
    this.localCfg = { skillRate: rate, statRate: rate };
    if (rate === 1) removeStored(RATE_KEY);
    else writeStored(RATE_KEY, String(rate));
    this.skillCDm = {};
    this.ui.refresh();
    return rate;
  },

  setLock(skill: string, lock: SkillLock): void {
    if (!SKILLS[skill]) return;
    this.state.locks[skill] = lock;
    this.ui.refresh();
  },
});

function celebrate(game: Game, name: string, value: number): void {
  const { pos } = game;
  game.ui.toast(`${name} ${value}!`);
  game.sound.play("skill");
  game.fx.emit(pos.x, pos.y + 1.2, pos.z, 30, 0x7fd7ff, { speed: 3, up: 3 });
}

/** What one learns also makes one stronger, quicker or wiser. */
function gainStat(game: Game, key: StatKey): void {
  const { stats } = game.state;
  const sum = stats.str + stats.dex + stats.int;
  const rate = game.trainRate("statRate");
  const { chance, extra } = rateChance(sum >= 225 ? 0.1 : 0.3, rate);
  const before = stats[key];
  if (before >= STAT_MAX || sum >= STAT_CAP_TOTAL || Math.random() >= chance) return;
  stats[key] = Math.min(STAT_MAX, tenth(before + (rate === 1 ? 0.2 : rateGain(0.2, extra))));
  if (Math.floor(stats[key]) > Math.floor(before))
    game.ui.log(`${STAT_LABEL[key]} aumentou para ${Math.floor(stats[key])}`, NEWS);
}
