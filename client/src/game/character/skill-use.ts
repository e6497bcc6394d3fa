import { feature } from "../../base/feature";
import { tableOf } from "../../base/table";
import { REFUSAL } from "../../base/text-colors";
import type { Creature } from "../../combat/types";
import type { Game } from "../game";

/** What the use button of each active skill does. */
const USES = tableOf<(game: Game) => void>()({
  esconder: (game) => game.tryHide(),
  domar: (game) =>
    game.startTaming(chosen(game) ?? game.nearestCreature(6, (creature) => !!creature.def.tame && !creature.isPet)),
  conhecimento: (game) => game.animalLore(chosen(game) ?? game.nearestCreature(8)),
  meditacao: meditate,
  avaliar: judge,
});

/** [level above which it holds, word]. */
const WITS = [
  [80, "genial"],
  [50, "esperto"],
  [25, "mediano"],
] as const;

export const skillUseOps = feature({
  meditating: false,

  useSkill(id: string): void {
    if (this.me.alive) USES[id]?.(this);
  },
});

const chosen = ({ target }: Game): Creature | null => (target?.isRemote ? null : target);

function meditate(game: Game): void {
  if (game.metalArmor()) {
    game.ui.log("Sua armadura de metal atrapalha a concentração.", REFUSAL);
    return;
  }
  game.meditating = true;
  game.ui.log("Você entra em transe meditativo.", "#7fa7ff");
  game.gainSkill("meditacao", 50);
}

function judge(game: Game): void {
  const { target, ui } = game;
  if (!target) {
    ui.log("Escolha um alvo.", REFUSAL);
    return;
  }
  const { level } = target.def;
  const resist = "resist" in target.def ? target.def.resist : 0;
  game.gainSkill("avaliar", level);
  const wit = WITS.find(([above]) => level > above)?.[1] ?? "simplório";
  ui.log(`${target.name} parece ${wit}${resist ? ` · resistência mágica ${resist}` : ""}.`, "#c8b0ff");
}
