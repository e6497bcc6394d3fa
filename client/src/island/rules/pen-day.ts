import { clamp } from "../../base/numbers";
import { tameChance } from "../../combat/rules/taming";
import { FARM, FARM_RULE } from "../../data/index";
import { FARM_CYCLE, LEAN_DAYS, PEN_MAX } from "./farm-numbers";
import type { KeptMount, Pen, PenAnimal } from "./types";

/** The days of a pen. Who finds nothing to eat stops growing and giving, but never dies and never leaves. */

export const isGrown = ({ sp, g }: Pick<PenAnimal, "sp" | "g">): boolean => Math.trunc(g) >= (FARM[sp]?.cresce ?? 1);

/** Rations that a pen's animals eat in a day. */
export const penRations = ({ an }: Pen): number => an.reduce((sum, { sp }) => sum + (FARM[sp]?.racao ?? 0), 0);

export const newPen = (now: number): Pen => ({ t: now, cocho: 0, est: 0, cn: {}, an: [], uid: 1 });

export interface PenNewcomer {
  sp: string;
  g?: number;
  /** A mount born here. */
  cria?: boolean;
  pet?: KeptMount;
}

/** Null when the pen is full. */
export function addPenAnimal(pen: Pen, { sp, g = 0, cria, pet }: PenNewcomer, now: number): PenAnimal | null {
  if (pen.an.length >= PEN_MAX) return null;
  if (!pen.an.length) pen.t = now;
  pen.uid++;
  const animal: PenAnimal = { id: pen.uid, sp, g: Math.trunc(g), f: 0, p: {} };
  if (cria) animal.cria = 1;
  if (pet) animal.pet = pet;
  pen.an.push(animal);
  return animal;
}

export interface PenDayOptions {
  rng?: () => number;
  /** Animal lore. */
  ca?: number;
  /** Whether a species may breed here. */
  criaOk?: (species: string) => boolean;
}

/** Lets one day pass. Answers who was born. */
export function penDay(pen: Pen, { rng = Math.random, ca = 0, criaOk }: PenDayOptions = {}): PenAnimal[] {
  const fed = new Set<PenAnimal>();
  for (const animal of pen.an) if (feed(pen, animal)) fed.add(animal);
  for (const species of Object.keys(pen.cn)) if (!pen.an.some(({ sp }) => sp === species)) delete pen.cn[species];

  const born: PenAnimal[] = [];
  for (const sp of new Set(pen.an.map((animal) => animal.sp))) {
    const def = FARM[sp];
    if (!def) continue;
    const adults = pen.an.filter((animal) => animal.sp === sp && isGrown(animal));
    if (adults.length < 2 || (criaOk && !criaOk(sp))) {
      delete pen.cn[sp];
      continue;
    }
    if (adults.filter((animal) => fed.has(animal)).length < 2 || pen.an.length >= PEN_MAX) continue;
    const days = (pen.cn[sp] ?? 0) + 1;
    pen.cn[sp] = days >= def.cria ? 0 : days;
    if (days < def.cria || rng() >= breedChance(ca)) continue;
    const young = addPenAnimal(pen, { sp, cria: !!def.montaria }, pen.t);
    if (young) born.push(young);
  }
  return born;
}

/** Whether the trough held an animal's whole ration. */
function feed(pen: Pen, animal: PenAnimal): boolean {
  const def = FARM[animal.sp];
  if (!def) return false;
  if (pen.cocho < def.racao) {
    animal.f++;
    if (animal.f >= LEAN_DAYS) animal.mg = 1;
    return false;
  }
  pen.cocho -= def.racao;
  animal.f = 0;
  if (!isGrown(animal)) animal.g++;
  else if (animal.mg) delete animal.mg;
  else {
    for (const [product, daily] of Object.entries(def.prod ?? {}))
      animal.p[product] = Math.min((animal.p[product] ?? 0) + daily, daily * FARM_RULE.acumula);
    pen.est = Math.min(99, pen.est + def.esterco);
  }
  return true;
}

const lore = (skill: number): number => clamp(skill, 0, 100);

export const breedChance = (ca: number): number =>
  Math.min(FARM_RULE.criaMax, FARM_RULE.criaBase + FARM_RULE.criaCA * lore(ca));

/** Plays the days that have passed: `dias` of them, and whoever was `born`. */
export function advancePenDays(pen: Pen, now: number, options?: PenDayOptions): { dias: number; born: PenAnimal[] } {
  const born: PenAnimal[] = [];
  if (!pen.an.length) {
    pen.t = now;
    return { dias: 0, born };
  }
  const passed = Math.floor((now - pen.t) / FARM_CYCLE);
  if (!(passed > 0)) return { dias: 0, born };
  const dias = Math.min(passed, FARM_RULE.maxCiclos);
  for (let day = 0; day < dias; day++) born.push(...penDay(pen, options));
  pen.t += passed * FARM_CYCLE;
  return { dias, born };
}

/** Milliseconds until a pen's next day. */
export const penNextDay = (pen: Pen, now: number): number =>
  pen.an.length ? Math.max(0, pen.t + FARM_CYCLE - now) : 0;

/** Of one more product while collecting. */
export const extraProduceChance = (ca: number): number => lore(ca) * FARM_RULE.extraCA;

/** Of breaking in a mount that was born in the pen: as with any animal. */
export const amansarChance = (power: number, difficulty: number): number => tameChance(difficulty, power, 0, 0);
