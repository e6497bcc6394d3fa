/*
 * Holds the region stories as plain data, with the small functions that read a step by its `kind`:
 * how often it must happen, where it leads and how it is worded. No player's progress is kept
 * here; whoever wants a step's text passes in what is done. `checkChains` tests the data against
 * the creature, item and contract tables and the region map, and returns its findings as texts
 * instead of throwing, so an empty list means that no rule was broken.
 */
import { tableOf } from "../../../base/table";
import { ITEMS, MONSTERS, QUESTS } from "../../../data/index";
import { BASE_AREA } from "../../../world/rules/areas";
import { regionAt } from "../../../world/terrain/frames";
import { preyText } from "./contract-rules";

/** The stories of the regions: what they say, where they lead and what they pay. World metres. */

interface Told {
  title: string;
  /** Two sentences: what was found, and what to do. */
  txt: string;
}

/**
 * Only x decides the region, since `storyRegionAt` looks at nothing else; the height is not given.
 */
type Place = readonly [x: number, z: number];

/** One step of a story. */
export type ChainStep = Told &
  (
    | { kind: "kill"; targets: readonly string[]; n: number; boss?: true }
    | { kind: "go"; at: Place; r: number; place: string }
    | { kind: "chest"; at: Place; tier: number; guards: readonly string[]; place: string }
  );

/**
 * A chain has to satisfy `faultsOf`: four or five steps, a chest or a chief at the end, each place
 * inside `region`, and gold below a ceiling that follows from `tier`.
 */
export interface ChainDef {
  /** Area key, "vale" for the valley. */
  region: string;
  /**
   * Picks the hunting contracts that the reward is measured against. A chest step carries a tier
   * of its own.
   */
  tier: number;
  name: string;
  desc: string;
  /**
   * The item is an id and a quantity. Of all this, `checkChains` looks only at the gold and at
   * whether the item id exists.
   */
  reward: { gold: number; fame: number; karma: number; item?: readonly [string, number] };
  steps: readonly ChainStep[];
}

/** Seconds of play before a finished story is told again. */
export const CHAIN_COOLDOWN = 1800;

/**
 * The keys are those that a chain's `region` uses, so a new region needs its name here as well.
 */
export const STORY_REGION_NAMES = tableOf<string>()({
  vale: "Vale de Aurora",
  ash: "Cinzaterra",
  dungeon: "Criptas",
  swamp: "Pântano",
  ice: "Picos Gelados",
});

/**
 * The order of the steps carries the plot: each text builds on what the step before it found, so
 * moving one means rewriting its neighbours. The regions lie apart along x, with the valley's
 * places near 0, those of "ash" beyond 1000 and the one of "dungeon" near -1024. A place copied
 * from one region's story into another would therefore fail the check.
 */
export const CHAINS = tableOf<ChainDef>()({
  colheita: {
    region: "vale",
    tier: 1,
    name: "Os Ladrões da Colheita",
    desc: "Toda semana somem sacas de grão das roças ao sul, e os rastros são pequenos demais para gente.",
    reward: { gold: 240, fame: 60, karma: 40 },
    steps: [
      {
        kind: "kill",
        title: "Rastros nos campos",
        txt: "Pegadas miúdas saem do celeiro e se perdem no mato. Abata os goblins que rondam os campos do sul e veja o que carregam.",
        targets: ["goblin"],
        n: 4,
      },
      {
        kind: "kill",
        title: "O batedor",
        txt: "Numa das sacas havia um mapa riscado a carvão, coisa de batedor. Eles andam sozinhos, mais perto da vila: ache um antes que dê o aviso.",
        targets: ["goblin_batedor"],
        n: 1,
      },
      {
        kind: "go",
        title: "A pedra marcada",
        txt: "O batedor levava um osso com o desenho de uma pedra rachada. Ela fica na encosta, ao sul; procure a marca dos goblins.",
        at: [-15, 128],
        r: 6,
        place: "a pedra marcada",
      },
      {
        kind: "chest",
        title: "O esconderijo",
        txt: "A marca aponta para leste, e de lá vem cheiro de trigo tostado. Chegue com a arma na mão: quem rouba também vigia.",
        at: [10, 140],
        tier: 1,
        guards: ["goblin", "goblin", "goblin_batedor"],
        place: "o esconderijo",
      },
    ],
  },
  quebra_ossos: {
    region: "vale",
    tier: 2,
    name: "A Trilha do Quebra-Ossos",
    desc: "Uma caravana de sal saiu pela estrada do leste e não chegou a lugar nenhum. No acampamento orc voltaram a gritar o nome de Grul.",
    reward: { gold: 650, fame: 160, karma: 120, item: ["pocao_vida_maior", 2] },
    steps: [
      {
        kind: "go",
        title: "A carroça queimada",
        txt: "Um carvoeiro viu fumaça a sudeste, longe da estrada. Vá até lá e descubra o que restou da caravana.",
        at: [110, 110],
        r: 7,
        place: "a carroça queimada",
      },
      {
        kind: "kill",
        title: "Botas ferradas",
        txt: "Não há mortos nem sacas, só marcas de botas ferradas que seguem para o acampamento. Abata os orcs que as calçam, um de cada vez.",
        targets: ["orc"],
        n: 5,
      },
      {
        kind: "go",
        title: "A colina do vigia",
        txt: "Um dos orcs trazia um apito de chifre: alguém vigia o acampamento do alto. Suba a colina e veja o que o vigia via.",
        at: [120, 135],
        r: 7,
        place: "a colina do vigia",
      },
      {
        kind: "kill",
        title: "O Quebra-Ossos",
        txt: "Dali se vê a tenda do chefe, cercada de sacas de sal. Se Grul não estiver, afaste-se: ele só volta quando ninguém o espera.",
        targets: ["grul"],
        n: 1,
        boss: true,
      },
    ],
  },
  brasas: {
    region: "ash",
    tier: 3,
    name: "Brasas no Caminho",
    desc: "As carroças do posto de Cinzaterra chegam chamuscadas, quando chegam. Os carroceiros juram que a cinza tem dentes.",
    reward: { gold: 900, fame: 200, karma: 120 },
    steps: [
      {
        kind: "kill",
        title: "Lobos na trilha",
        txt: "Os lobos aprenderam que onde há carroça há comida. Abata os que rondam a trilha, antes que ensinem aos filhotes.",
        targets: ["lobo_cinzas"],
        n: 4,
      },
      {
        kind: "go",
        title: "A carroça tombada",
        txt: "Uma carroça saiu ontem e não voltou. Procure-a a leste do posto, perto dos lagos de lava.",
        at: [1030, 20],
        r: 8,
        place: "a carroça tombada",
      },
      {
        kind: "kill",
        title: "Garras de draco",
        txt: "A lona foi rasgada de cima para baixo, e lobo não voa. Cace os dragonetes que descem por ali, e não pare diante do fogo.",
        targets: ["draco_cinza"],
        n: 2,
      },
      {
        kind: "chest",
        title: "O ninho",
        txt: "Os dragonetes levavam tudo o que brilha para o mesmo lugar, pouco adiante. Um troll fez do ninho a sua despensa: vá descansado.",
        at: [1060, 30],
        tier: 3,
        guards: ["troll", "draco_cinza", "lobo_cinzas"],
        place: "o ninho",
      },
    ],
  },
  selo: {
    region: "dungeon",
    tier: 4,
    name: "O Selo de Vel'Morath",
    desc: "Sob o Mausoléu Afundado, no Pântano, um selo prende os mortos de Vel'Morath. Ele está rachando.",
    reward: { gold: 1900, fame: 380, karma: 280, item: ["mapa_4", 1] },
    steps: [
      {
        kind: "kill",
        title: "Os guardas de osso",
        txt: "Os esqueletos das Criptas já não obedecem ao selo. Abata-os lá embaixo; os do cemitério do vale não contam.",
        targets: ["esqueleto"],
        n: 5,
      },
      {
        kind: "kill",
        title: "Os carniçais",
        txt: "Quem come os mortos engorda quando o selo afrouxa. Cace os carniçais nas galerias, antes que achem a saída.",
        targets: ["carnical"],
        n: 2,
      },
      {
        kind: "kill",
        title: "O guardião do selo",
        txt: "Um lich guarda o selo, e é ele quem o enfraquece. Se o salão estiver vazio, afaste-se: ele volta ao que é seu.",
        targets: ["lich"],
        n: 1,
      },
      {
        kind: "chest",
        title: "O relicário",
        txt: "O lich caiu, mas os seus mortos ainda cercam o relicário. Abra-o e leve o que mantinha a porta aberta.",
        at: [-1024, -18],
        tier: 4,
        guards: ["carnical", "carnical", "esqueleto"],
        place: "o relicário",
      },
    ],
  },
});

/** The story region at a world x. */
export const storyRegionAt = (x: number): string => regionAt(x)?.key ?? BASE_AREA;

/** How often something has to happen before a step is done. */
export const stepCount = (step: ChainStep): number => (step.kind === "kill" ? step.n : 1);

/** Where a step leads, when it leads to one place. */
export const stepPlace = (step: ChainStep | null): { x: number; z: number } | null =>
  step && step.kind !== "kill" ? { x: step.at[0], z: step.at[1] } : null;

/** What a step asks, in a few words. */
export function chainStepText(step: ChainStep, done = 0): string {
  // Places and chests return first, which leaves only the kill step, the one kind with `n` and
  // `targets`.
  if (step.kind === "go") return `Vá até ${step.place}`;
  if (step.kind === "chest") return `Abra ${step.place} (guardado)`;
  // A count appears only when more than one is asked: the four goblins with two slain end in
  // "(2/4)", while a single scout gets no brackets.
  const count = step.n > 1 ? ` (${done}/${step.n})` : "";
  // `boss` changes nothing but the verb here. `preyText` chooses between number with plural and
  // article with singular, and leaves out the article for a name with a comma in it.
  return `${step.boss ? "Derrote" : "Abata"} ${preyText(step.n, step.targets)}${count}`;
}

/**
 * The best gold that a kill contract of this tier pays. The leading 0 covers a tier without such
 * contracts, where the maximum of nothing would be -Infinity.
 */
const bestHunt = (tier: number): number =>
  Math.max(0, ...Object.values(QUESTS).map((quest) => (quest.kind === "kill" && quest.tier === tier ? quest.gold : 0)));

/** What is wrong with the stories; nothing, when they can all be played. */
export function checkChains(chains: { readonly [id: string]: ChainDef | undefined } = CHAINS): string[] {
  // Puts the chain's id before each fault, so that one flat list can cover several stories. An
  // undefined entry, which the parameter's type allows, is passed over.
  return Object.entries(chains).flatMap(([id, chain]) =>
    chain ? faultsOf(chain).map((text) => `${id}: ${text}`) : [],
  );
}

function faultsOf({ region, tier, reward, steps }: ChainDef): string[] {
  const faults: string[] = [];
  // Notes a fault and goes on, so one run reports all that it finds in a chain. The lines below
  // therefore have to bear data that has already failed, such as a chain without steps, where
  // `last` is undefined.
  const expect = (sound: boolean, fault: string): void => {
    if (!sound) faults.push(fault);
  };
  expect(steps.length === 4 || steps.length === 5, `${steps.length} passos`);
  const last = steps.at(-1);
  // Whether the finale is a chief is read from the creature table, by the first target alone; the
  // step's own `boss` mark does not count.
  const boss = last?.kind === "kill" && !!MONSTERS[last.targets[0] ?? ""]?.boss;
  expect(last?.kind === "chest" || boss, "o final não é chefe nem baú");
  for (const step of steps) {
    const { title } = step;
    expect(!!title && !!step.txt, "passo sem texto");
    if (step.kind === "kill") {
      expect(step.n >= 1 && step.targets.every((type) => MONSTERS[type]), `alvo inválido em "${title}"`);
      // A kill step has no place, so the checks on `at` below are only for the other two kinds.
      continue;
    }
    const [x, z] = step.at;
    // The numbers are tested first, so the region lookup never receives NaN or an infinity. Of z
    // nothing more is asked than that it be finite.
    const inside = Number.isFinite(x) && Number.isFinite(z) && storyRegionAt(x) === region;
    expect(inside, `lugar fora da região em "${title}"`);
    if (step.kind === "chest")
      expect(step.tier >= 1 && step.guards.every((type) => MONSTERS[type]), "baú sem guardiões válidos");
  }
  // If the best hunt of a tier paid 200, the ceiling would be 2.5 * 200 + 400 = 900, and exactly
  // 900 would still pass. Lowering the pay of contracts can thus make an unchanged story fail.
  // Without any hunt in the tier, 400 is the limit.
  expect(reward.gold <= 2.5 * bestHunt(tier) + 400, `prêmio alto demais para o T${tier}`);
  // A story without an item passes; the quantity is not looked at.
  expect(!reward.item || !!ITEMS[reward.item[0]], "item do prêmio não existe");
  return faults;
}
