import { byPointer } from "../../../base/pointer";
import type { GroundPoint } from "../../../base/points";
import { nearestNode, personOf, safestWild } from "./nearest";
import type { Adventurer } from "./types";

/** What an event of the game tells: the type of a killed creature, or nothing that matters here. */
export interface GuideEvent {
  type?: string;
  [field: string]: unknown;
}

export interface GuideStep {
  id: string;
  /** How often it has to happen. */
  n: number;
  /** Events that count, and which of them do. */
  on: readonly string[];
  counts?: (event: GuideEvent) => boolean;
  /** Whether the player has done it already. */
  met?: (game: Adventurer) => boolean;
  prize?: { gold?: number; item?: readonly [id: string, qty: number]; diary?: true };
  txt: (game: Adventurer) => string;
  /** What the arrow points at. */
  where: (game: Adventurer) => GroundPoint | null;
}

const GAME = ["coelho", "caranguejo"];

/** Food and bandages heal everybody; only below this part of the health does it count. */
export const HURT = 0.8;

const isHurt = ({ state, maxHp }: Adventurer): boolean => state.hp < HURT * maxHp;
const isCrafter = ({ state }: Adventurer): boolean => state.template === "artesao";

/** The first steps of a new player. */
export const TUT_STEPS: readonly GuideStep[] = [
  {
    id: "maura",
    n: 1,
    on: ["maura"],
    txt: () =>
      byPointer("Fale com a Intendente Maura (toque nela ou use E)", "Fale com a Intendente Maura (toque nela)"),
    where: (game) => personOf(game, "quests"),
  },
  {
    id: "caca",
    n: 3,
    on: ["kill"],
    counts: ({ type = "" }) => GAME.includes(type),
    prize: { item: ["bandagem", 5] },
    txt: () => "Abata 3 coelhos ou caranguejos nos campos perto da vila",
    where: (game) => safestWild(game, GAME),
  },
  {
    id: "coleta",
    n: 10,
    on: ["gather"],
    prize: { gold: 30 },
    txt: (game) =>
      isCrafter(game)
        ? "Colete 10 minérios numa rocha (picareta)"
        : "Colete 10 toras, minérios ou peixes (machado, picareta ou vara)",
    where: (game) =>
      isCrafter(game)
        ? nearestNode(game, ({ kind, mat = "ferro" }) => kind === "rock" && mat === "ferro")
        : nearestNode(game, ({ kind, wood = "pinho" }) => kind === "tree" && wood === "pinho"),
  },
  {
    id: "cura",
    n: 1,
    on: ["heal"],
    txt: (game) =>
      isHurt(game)
        ? byPointer(
            "Cure-se: use uma bandagem (V) ou coma algo (C)",
            "Cure-se: abra a mochila e use uma bandagem ou coma algo",
          )
        : byPointer(
            "Com menos de 80% de vida, use uma bandagem (V) ou coma (C). Os caranguejos revidam",
            "Com menos de 80% de vida, abra a mochila e use uma bandagem ou coma algo. Os caranguejos revidam",
          ),
    where: (game) => (isHurt(game) ? null : safestWild(game, ["caranguejo"])),
  },
  {
    id: "venda",
    n: 1,
    on: ["sell", "craft"],
    prize: { gold: 40 },
    txt: (game) =>
      isCrafter(game)
        ? "Crie um item numa estação de trabalho ou venda algo ao Mercador Tobias"
        : "Venda algo ao Mercador Tobias (ou crie um item numa estação)",
    where: (game) => personOf(game, "tobias"),
  },
  {
    id: "contrato",
    n: 1,
    on: ["accept"],
    // Whoever took all the contracts that he may hold could not accept another one.
    met: (game) => game.quests().active.length > 0,
    prize: { gold: 50, diary: true },
    txt: () => "Aceite um contrato da vila com a Intendente Maura",
    where: (game) => personOf(game, "quests"),
  },
];
