import { feature } from "../../base/feature";
import { REFUSAL } from "../../base/text-colors";
import type { Creature } from "../../combat/types";
import { creatureTier, TIERS } from "../../data/index";

export const animalLoreOps = feature({
  /** What one sees of a creature who knows where to look. */
  animalLore(chosen?: Creature | null): void {
    const creature = chosen ?? (this.target as Creature | null);
    if (!creature?.alive || !creature.def || creature.isRemote) {
      this.ui.log("Escolha uma criatura como alvo.", REFUSAL);
      return;
    }
    const { def, hp, maxHp, marked, name } = creature;
    this.gainSkill("conhecimento", def.tame?.min ?? def.level);
    const tier = creatureTier(def);
    const slots = def.tame?.slots ?? 1;
    this.ui.log(
      [
        `${name}${marked ? " — MARCADA (vida ×2, dano ×1,3, ouro ×3)" : ""} (perigo: ${TIERS[tier]?.name}, T${tier})`,
        `: vida ${Math.round(hp)}/${maxHp} · combate ${def.level} · dano ${def.dmg.join("–")} · armadura ${def.armor}`,
        def.tame ? ` · domar ≥ ${def.tame.min} (${slots} vaga${slots > 1 ? "s" : ""})` : " · indomável",
        def.mount ? " · montaria" : "",
      ].join(""),
      "#ffe27a",
    );
  },
});
