import { type Table, tableOf } from "../../base/table";

/** What a body shows of its work. */
export interface WorkDef {
  clip: string;
  /** Played once before. */
  intro?: string;
  /** In the right hand; "none" hides whatever is held. */
  tool?: "pickaxe" | "axe" | "rod" | "dagger" | "hammer" | "ladle" | "none";
  grip?: keyof typeof WORK_GRIP;
  /** Second of the clip at which the tool strikes, less than 0 if it never does, and with which of its points. */
  hit: number;
  head?: readonly [number, number, number];
  /** Second of the intro at which the fishing line shows; less than 0 without one. */
  line: number;
  /** Seconds in which the clip takes over. */
  fade: number;
}

/** A work, with what most of them have in common. */
const work = (own: Partial<WorkDef> & Pick<WorkDef, "clip">): WorkDef => ({ hit: -1, line: -1, fade: 0.25, ...own });

const HALF = Math.PI / 2;
const OFFSET = [0, -0.07, 0.01] as const;

export interface WorkGrip {
  offset: readonly [number, number, number];
  turn: readonly [number, number, number];
  /** Then about the socket's x axis. */
  tilt: number;
}

/** How a tool lies in the hand. */
export const WORK_GRIP = {
  martelo: { offset: OFFSET, turn: [HALF, -HALF, 0], tilt: 0 },
  vara: { offset: OFFSET, turn: [2.5, 0, 0], tilt: 0 },
  faca: { offset: OFFSET, turn: [HALF, 0, 0], tilt: 0 },
  picareta: { offset: OFFSET, turn: [HALF, -HALF, 0], tilt: 0.6 },
  machado: { offset: OFFSET, turn: [HALF, 0, 0], tilt: 0 },
} as const satisfies { readonly [grip: string]: WorkGrip };

/** For scripts that tune grips: takes the place of every tilt. */
export const PEGA_INCLINA: { v: number | null } = { v: null };

const HAMMERED = work({
  clip: "Smith_Hammer_Loop",
  tool: "hammer",
  grip: "martelo",
  hit: 0.7,
  head: [0.09, 0.4, 0],
});

export const WORK: Table<WorkDef> = tableOf<WorkDef>()({
  mine: work({ clip: "Mining_Loop", tool: "pickaxe", grip: "picareta", hit: 0.95, head: [0.3, 0.7, 0] }),
  dig: work({ clip: "Dig_Loop", tool: "pickaxe", grip: "martelo", hit: 0.88, head: [0.3, 0.7, 0] }),
  chop: work({ clip: "TreeChopping_Loop", tool: "axe", grip: "machado" }),
  fish: work({ clip: "Fishing_Idle_Loop", intro: "Fishing_Cast", tool: "rod", grip: "vara", line: 0.8 }),
  herb: work({ clip: "Gather_Herb_Loop", tool: "none", fade: 0.35 }),
  skin: work({ clip: "Skinning_Loop", tool: "dagger", grip: "faca", fade: 0.3 }),
  smith: HAMMERED,
  carp: HAMMERED,
  cook: work({ clip: "Cook_Stir_Loop", tool: "ladle", grip: "martelo", fade: 0.35 }),
  table: work({ clip: "Interact", tool: "none" }),
});

/** The work that a held tool tells, for actors of whom one only knows that they gather. */
export const TOOL_WORK: Table<string> = tableOf<string>()({ pickaxe: "mine", rod: "fish", axe: "chop" });

/** Without the clips of work. */
export const plainWorkClip = (kind: string): string =>
  kind === "chop" || kind === "mine" || kind === "dig" ? "TreeChopping_Loop" : "Interact";
