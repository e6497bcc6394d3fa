import type { PersonLook } from "./types";

/** A banker. All of them open the same vault. Metres of the world, facing in radians. */
export interface Banker {
  readonly area: string;
  /** Portuguese article of the name. */
  readonly art: "o" | "a";
  readonly name: string;
  readonly where: string;
  readonly x: number;
  readonly z: number;
  readonly rot: number;
  readonly look: PersonLook;
}

const OTTO: Banker = {
  area: "vale",
  art: "o",
  name: "Banqueiro Otto",
  where: "na praça da Vila de Aurora",
  x: -4,
  z: -14.2,
  rot: 0,
  look: { cloth: 0x2a3a2a, hair: 0x6a6a6a, beard: true, mantle: 0xc8a040 },
};

export const BANKS: readonly Banker[] = [
  OTTO,
  {
    area: "ash",
    art: "a",
    name: "Banqueira Leocádia",
    where: "no Posto de Cinzaterra",
    x: 878.5,
    z: 9.5,
    rot: 0.75 * Math.PI,
    look: { sex: "female", cloth: 0x3a3430, hair: 0x2a1a14, mantle: 0xc8a040 },
  },
  {
    area: "varga",
    art: "o",
    name: "Banqueiro Severino",
    where: "na praça da Cidade de Varga",
    x: -2610,
    z: -18.4,
    rot: 0,
    look: { cloth: 0x4a3a26, hair: 0x3a3028, beard: true, mantle: 0xc8a040 },
  },
];

/** The valley banker's point. Servers measure from exactly here. */
export const BANK_NPC = { x: OTTO.x, z: OTTO.z };

/** Letters and shared chests are handled within this distance of any banker, m. */
const BANK_REACH = 8;

export const nearBank = (x: number, z: number): boolean =>
  BANKS.some((bank) => Math.hypot(bank.x - x, bank.z - z) <= BANK_REACH);

/** Whom to look for, as the end of a sentence such as "fale com …". */
export const BANK_HINT = BANKS.map((bank) => `${bank.art} ${bank.name}, ${bank.where}`).join(", ou com ");
