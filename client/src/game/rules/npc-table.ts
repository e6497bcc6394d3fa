import { table, tableOf } from "../../base/table";
import { BANKS } from "../../data/bankers";
import { CARAVAN_POSTS } from "../../data/caravan-posts";
import { CONSIGN } from "../../data/consignment";
import { VENDORS } from "../../data/index";
import type { PersonLook, VendorDef } from "../../data/types";
import type { ModelOpts } from "../../models/rules/types";

/** Who stands where. Metres of the world, facing in radians. */

export type Held = readonly [right: string | null, left: string | null];
export type Patrol = readonly (readonly [x: number, z: number])[];

export interface Person {
  readonly name: string;
  readonly x: number;
  readonly z: number;
  readonly rot: number;
  readonly look: ModelOpts;
  readonly held?: Held | null;
  readonly patrol?: Patrol;
  readonly vendor?: string;
}

/** Where the guide stands: new players are sent to her. */
export const MAURA_SPOT = { x: -3, z: 9, rot: 2.6 };

const GUARD_LOOK: ModelOpts = {
  ...{ cloth: 0x2c3e75, helm: true, chest: true, hands: "metal" },
  ...{ pauldron: "metal", cape: 0x1c2a4a },
};

/** The guards' way round the town, between the houses and through the lanes. */
const ROUNDS: Patrol = [
  [0, 28],
  [2.5, 23.5],
  [7.5, 21],
  [26, 14],
  [29, 8.5],
  [26, -16],
  [20, -20],
  [11, -18.5],
  [0, -19],
  [-22, -21.2],
  [-25.5, -17.5],
  [-31.5, -4.5],
  [-28.5, 13.5],
  [-27, 15],
  [-24.5, 16],
  [-17.5, 14.5],
];
/** Where the second guard begins. */
const HALFWAY = 8;

const otto = BANKS[0]!;

/** The people of the town, who stand as long as the game runs. */
export const TOWNSPEOPLE: readonly Person[] = [
  {
    name: "Mercador Tobias",
    x: 14,
    z: 3.6,
    rot: 0,
    look: { cloth: 0x8e44ad, hair: 0x222222, beard: true, mantle: 0x5a3a1a },
    vendor: "tobias",
  },
  {
    name: "Ferreira Bruna",
    x: -6.5,
    z: -9.8,
    rot: 0.6,
    look: { sex: "female", cloth: 0x7f4f24, hair: 0xa0522d },
    held: ["hammer", null],
    vendor: "bruna",
  },
  {
    name: "Maga Selene",
    x: -13,
    z: 12,
    rot: 2.4,
    look: { sex: "female", cloth: 0x3a2a6a, hair: 0xe8e0d0, mantle: 0x6a4ab0, cape: 0x2a1a50 },
    held: ["arcstaff", null],
    vendor: "selene",
  },
  { name: otto.name, x: otto.x, z: otto.z, rot: otto.rot, look: otto.look, vendor: "bank" },
  {
    name: "Arquiteta Lia",
    x: 11,
    z: 15.5,
    rot: 2.8,
    look: { sex: "female", cloth: 0x6a3a2a, hair: 0x2a1a10, mantle: 0x3a5a7a },
    held: ["hammer", null],
    vendor: "lia",
  },
  {
    name: "Cavalariço Rui",
    x: 25,
    z: -4,
    rot: -1.6,
    look: { cloth: 0x5a6a2a, hair: 0x4a2e18, beard: true },
    vendor: "rui",
  },
  {
    name: "Intendente Maura",
    ...MAURA_SPOT,
    look: { sex: "female", cloth: 0x2c4a5a, hair: 0x5a3018, mantle: 0x8a6a2a, cape: 0x1e3440 },
    vendor: "quests",
  },
  {
    name: CONSIGN.name,
    ...CONSIGN.npc,
    look: { sex: "female", cloth: 0x3a2c22, hair: 0x2a1c12, mantle: 0x5a4630, cape: 0x24201c },
    vendor: "consign",
  },
  {
    name: "Guarda",
    x: 0,
    z: 28,
    rot: 0,
    look: { ...GUARD_LOOK, hair: 0x3a2412 },
    held: ["halberd", null],
    patrol: ROUNDS,
  },
  {
    name: "Guarda",
    x: 0,
    z: -28,
    rot: 0,
    look: { ...GUARD_LOOK, hair: 0x111111 },
    held: ["longsword", "metalshield"],
    patrol: [...ROUNDS.slice(HALFWAY), ...ROUNDS.slice(0, HALFWAY)],
  },
];

/** Rui's horses: scenery. */
export const STABLE_HORSES: readonly (readonly [x: number, z: number])[] = [
  [28, -7],
  [29.5, -2.5],
];

/** The traders of the outposts, who stand beside the caravan's post. */
const POST_VENDOR_LOOKS = tableOf<PersonLook>()({
  odete: { sex: "female", cloth: 0x5a4a2a, hair: 0x6a3a1a, mantle: 0x3a2a1a },
  tome: { cloth: 0x3a4a2a, hair: 0x3a3020, beard: true },
  ivar: { cloth: 0x4a5a6a, hair: 0xb8b0a0, beard: true, mantle: 0xd8dce0 },
  iolanda: { sex: "female", cloth: 0x3a3a36, hair: 0x4a3626, mantle: 0x5a5448 },
  quiteria: { sex: "female", cloth: 0x2e3a26, hair: 0x5a3a22, mantle: 0x3e4a30 },
  abilio: { cloth: 0x5a3426, hair: 0x2a1a12, beard: true, mantle: 0x6a4a30 },
  dagmar: { sex: "female", cloth: 0x3a3c40, hair: 0x9a8a78, mantle: 0x6a6e74 },
});

/** The traders and the banker who come with an area. */
export function areaPeople(area: string): Person[] {
  const people: Person[] = [];
  for (const [id, look] of Object.entries(POST_VENDOR_LOOKS)) {
    const vendor = VENDORS[id];
    const post = vendor?.post === area ? CARAVAN_POSTS[area] : undefined;
    if (vendor && post)
      people.push({ name: vendor.name, x: post.x + 3, z: post.z + 4, rot: 0.75 * Math.PI, look, vendor: id });
  }
  for (const [id, vendor] of Object.entries(VENDORS)) {
    if (vendor.post !== area || !vendor.at) continue;
    const { x, z, rot, look, held } = vendor.at;
    people.push({ name: vendor.name, x, z, rot, look, held: held ?? null, vendor: id });
  }
  for (const bank of BANKS) if (bank.area === area && area !== "vale") people.push({ ...bank, vendor: "bank" });
  return people;
}

/** What a person does for the player. */
interface Service {
  /** What the marker over the head shows. */
  readonly role: string;
  /** The line under the name, and the interact button. */
  readonly text: string | null;
  readonly verb: string;
}

const trade = (vendor?: VendorDef): Service => ({
  role: vendor?.role ?? "mercador",
  text: vendor?.desc ?? null,
  verb: "Negociar",
});

const SERVICES = table<Service>([
  ...Object.entries<VendorDef>(VENDORS).map(([id, vendor]) => [id, trade(vendor)] as const),
  ["bank", { role: "banco", text: "Banco e cofre", verb: "Banco" }],
  ["quests", { role: "contratos", text: "Contratos da vila", verb: "Contratos" }],
  ["consign", { role: "consignacao", text: "Consignação", verb: "Consignação" }],
  ["viagem", { role: "viagem", text: "Viagem rápida", verb: "Viajar" }],
  ["barco", { role: "barqueiro", text: "Barco da sua ilha", verb: "Barco da ilha" }],
]);
const BOAT_BACK: Service = { role: "barqueiro", text: "Barco de volta ao cais", verb: "Voltar ao cais" };
const SOME_TRADE = trade();

/** What the sign over somebody's head shows; null for who offers no service. */
export function roleOfVendor(vendor?: string | null): string | null {
  if (!vendor) return null;
  // Vendors may come after this table was made.
  return SERVICES[vendor]?.role ?? (VENDORS[vendor] ? trade(VENDORS[vendor]).role : null);
}

/** The service of a person, null for who offers none. The boatman on the island takes the player back to the quay. */
export function serviceOf(vendor?: string | null, quay?: string): Service | null {
  if (!vendor) return null;
  return vendor === "barco" && quay === "ilha" ? BOAT_BACK : (SERVICES[vendor] ?? SOME_TRADE);
}
