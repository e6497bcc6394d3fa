/**
 * The shapes of the catalogues: what can exist in the world, one shape for each table.
 * Entries are built once while the catalogue loads and never change afterwards; stacks and equipment are living records.
 *
 * Units: prices in whole gold, weights in kg, lengths in metres, times in seconds of play, chances in 0..1,
 * colours as 24-bit RGB numbers. A pair of numbers is [least, most].
 */

export type Range = readonly [number, number];
/** Item id → quantity. The key order is the order in which the player reads it. */
export type Amounts = { readonly [item: string]: number };

export type StatKey = "str" | "dex" | "int";
export type Stats = { str: number; dex: number; int: number };

// ---- the hero -------------------------------------------------------------------------------------------------------

export interface SkillDef {
  readonly name: string;
  /** Heading under which panels list it. */
  readonly group: string;
  /** The attribute that may rise with this skill, and that its grand-master bonus raises. */
  readonly stat: StatKey;
  /** Noun of the player's title: "Mestre Espadachim". */
  readonly title: string;
}

/** A ready-made character of the creation screen. */
export interface TemplateDef {
  readonly name: string;
  readonly desc: string;
  /** Starting values; every other skill starts at 0. */
  readonly skills: { readonly [skill: string]: number };
  readonly stats: Readonly<Stats>;
}

/** A weapon's special move. */
export interface SpecialDef {
  readonly name: string;
  /** Paid when the move resolves. */
  readonly mana: number;
  /** Resolves at the press of the button. Without it the move is armed, and resolves on the next hit that lands. */
  readonly inst?: true;
  /** Own cooldown, from the moment an instant move resolves. */
  readonly cd?: number;
}

export type SpellKind =
  | "dmg"
  | "aoe"
  | "heal"
  | "buff"
  | "debuff"
  | "poison"
  | "paralyze"
  | "cure"
  | "protect"
  | "reflect"
  | "reactive"
  | "field"
  | "summon"
  | "teleport"
  | "recall"
  | "invis"
  | "food"
  | "light"
  | "res";

export type SpellFx =
  "arrow" | "fireball" | "ebolt" | "lightning" | "flamestrike" | "burst" | "explosion" | "chain" | "meteor" | "quake";

export interface SpellDef {
  /** Circle, 1 to 8. */
  readonly c: number;
  readonly name: string;
  /** Reagents of one cast, in the order in which messages name them. */
  readonly regs: Amounts;
  readonly kind: SpellKind;
  readonly target: "enemy" | "ally" | "self" | "pet";
  readonly color: number;
  /** A range for damage and healing; one signed number for attribute changes. */
  readonly amt?: Range | number;
  /** Attribute that a `buff` or `debuff` changes. */
  readonly stat?: StatKey | "all";
  /** How long the effect lasts; a summoned creature's base lifetime. */
  readonly dur?: number;
  readonly fx?: SpellFx;
  /** Area spells: metres around the centre. */
  readonly radius?: number;
  /** Area spells: centred on the caster, at 0.8 of the damage. */
  readonly self?: true;
  /** Seconds before the blast. */
  readonly delay?: number;
  /** Fire on the ground: damage a second. */
  readonly dps?: number;
  /** Cast from near by only. */
  readonly close?: true;
  /** Damage weighed by the caster's intelligence against the target's level. */
  readonly int?: true;
  /** Summons: one of these creature types is picked for each cast. */
  readonly creature?: readonly string[];
}

export interface ReagentDef {
  readonly name: string;
  /** Two capital letters, unique: spell costs are written with them. */
  readonly abbr: string;
  /** Where to find it, for the help page. */
  readonly onde?: string;
}

// ---- materials and items --------------------------------------------------------------------------------------------

export type MatFamily = "metal" | "madeira" | "couro";

/** One of the five grades of quality. */
export interface TierDef {
  readonly name: string;
  readonly color: number;
  /** The metal of the tier. */
  readonly ore: string;
  /** Skill needed to gather, work and wield what is of this tier. */
  readonly min: number;
}

export interface MaterialDef {
  readonly fam: MatFamily;
  readonly tier: number;
  readonly name: string;
  readonly color: number;
  /** Skill needed to gather it; least difficulty of crafting with it. */
  readonly min: number;
  /** Fraction added to weapon damage. */
  readonly dmg: number;
  /** Flat armour added to the big pieces. */
  readonly armor: number;
  /** Fraction added to a piece's armour. */
  readonly armorMult: number;
  /** Glow of veins and icons, 0 for none. */
  readonly emis: number;
  /** Item id as gathered: ore, log, hide. */
  readonly raw: string;
  /** Item id as worked: ingot, plank; a hide is its own. */
  readonly ref: string;
  /** Ends an item's name in place of "de" and the material. */
  readonly sfx?: string;
  /** Kept for stored items only; no tier of its family has it. */
  readonly legacy?: true;
}

/** The ten equipment slots; an item of such a type is worn in the slot of that name. */
export type GearSlot = "weapon" | "shield" | "helm" | "chest" | "hands" | "legs" | "feet" | "ring" | "neck" | "back";

export type ItemType =
  | GearSlot
  | "barding"
  | "tool"
  | "book"
  | "resource"
  | "valuable"
  | "reagent"
  | "chart"
  | "tmap"
  | "bandage"
  | "food"
  | "potion"
  | "throw"
  | "ammo"
  | "seed"
  | "scroll"
  | "power"
  | "deed"
  | "pet"
  | "key";

export type MealFamily = "carne" | "peixe" | "pao";

/** What a meal gives; a meal holds only the keys of its family. */
export interface MealDef {
  readonly tier: number;
  readonly fam: MealFamily;
  /** "carne": health a second added in combat. */
  readonly hp?: number;
  /** "peixe": mana a second added. */
  readonly mana?: number;
  /** "pao": kg added to the carry limit. */
  readonly carga?: number;
  /** "pao": fraction added to the stamina regeneration. */
  readonly vigor?: number;
  readonly dur: number;
}

/** The one active meal of a character. */
export interface MealEffect {
  id: string;
  name: string;
  tier: number;
  fam: MealFamily;
  hp: number;
  mana: number;
  carga: number;
  vigor: number;
  /** Seconds of play left. */
  t: number;
}

/** One entry of the item catalogue. Every entry has the first four fields; the others appear where they apply. */
export interface ItemDef {
  readonly name: string;
  readonly type: ItemType;
  /** Reference price, the base of buying and selling. */
  readonly price: number;
  /** Weight of one unit. */
  readonly w: number;

  /** Units share one bag entry. */
  readonly stack?: true;
  /** The item's own tier when its stack has no material; absent counts as 1. */
  readonly tier?: number;
  /** Material key: what a log, plank, ore, ingot or hide is. */
  readonly mat?: string;
  /** Item id whose icon it borrows. */
  readonly iconOf?: string;
  /** Where to get it, for the help page. */
  readonly onde?: string;
  readonly nosell?: true;
  /** Factor on the sell value. */
  readonly sellK?: number;
  /** Unique: never random loot, never of a rolled material. */
  readonly rare?: true;
  /** Family of the materials it can be made of. Only the recipes write it, while the catalogue loads. */
  readonly fam?: MatFamily;
  /** Sell value counted from its recipe. Only the recipes write it, while the catalogue loads. */
  readonly matSell?: number;

  /** Weapons: the skill used and trained. Power scrolls: the skill whose cap rises. */
  readonly skill?: string;
  /** Weapons and throwing potions: a range. Ammunition: flat damage added to a shot. */
  readonly dmg?: Range | number;
  /** Weapons: higher swings faster. */
  readonly spd?: number;
  /** Mesh in the hand; "none" draws nothing. */
  readonly model?: string;
  /** Special moves of the hotbar's slots 1, 2 and 3. */
  readonly specials?: readonly [string, string, string];
  /** Two-handed: the shield slot stays empty. */
  readonly two?: true;
  readonly ranged?: true;
  /** The basic ammunition it shoots; items whose `ammoOf` names that one serve too. */
  readonly ammo?: string;
  readonly ammoOf?: string;
  /** Metres added to the melee reach. */
  readonly reach?: number;
  /** Magic power in percent; it makes the fighting style "magia". */
  readonly magic?: number;
  /** Added to the taming power. */
  readonly tame?: number;

  readonly armor?: number;
  /** Shields: factor on the chance to parry. */
  readonly block?: number;
  /** A metal piece hinders meditation and the higher circles. */
  readonly metal?: true;
  /** Dexterity taken while worn. */
  readonly dexPen?: number;
  /** How the body shows it. */
  readonly look?: "leather" | "chain" | "metal";
  readonly torch?: true;
  /** Torches: seconds of light in a new one. */
  readonly burn?: number;
  readonly bonus?: { readonly [stat in StatKey]?: number };
  readonly jewel?: true;
  /** Of a fixed material: crafted without a choice, never of a rolled one. */
  readonly fixo?: true;

  /** The skill that the item serves as a tool; its `tier` is the tool's. */
  readonly tool?: string;

  /** Potions heal at once, food over ten seconds. */
  readonly heal?: number;
  readonly mana?: number;
  readonly stam?: number;
  readonly buff?: { readonly stat: StatKey; readonly amt: number; readonly dur: number };
  /** Ends poison. */
  readonly cure?: true;
  readonly meal?: MealDef;
  /** Throwing potions: metres of the blast, and metres within which a target is taken. */
  readonly radius?: number;
  readonly range?: number;

  /** Treasure maps, 1 to 5. */
  readonly level?: number;
  /** Scrolls: the spell and its circle. */
  readonly spell?: string;
  readonly circle?: number;
  /** Deeds of the older house kinds: they still work, and nobody sells them. */
  readonly legado?: true;
}

/** The armour of a horse. */
export interface Barding {
  /** A metal of the materials; "ferro" is plain iron. */
  mat: string;
  exc?: boolean;
  /** Durability left; absent counts as some. */
  dura?: number;
}

/** The animal inside a stowed-animal entry; a young farm animal has only its type. */
export interface StowedPet {
  type: string;
  name?: string | null;
  hp?: number;
  /** Name of the owner's character. */
  dono?: string | null;
  barda?: Barding;
  /** Which of its kind's coats it wears. */
  coat?: number;
}

/** An item with its own marks. The item rules take one of these: a worn piece, or any stack. */
export interface ItemPiece {
  id: string;
  /** Absent on worn pieces, and counts as 1. */
  qty?: number;
  /** Material key, for gear made of one. */
  mat?: string;
  /** An exceptional piece. */
  exc?: boolean;
  /** Name of the character who made it. */
  by?: string;
  /** Blessed: it stays with the player at death, and cannot be consigned. */
  bl?: boolean;
  /** 1 when bought from a vendor although a contract asks for it: deliveries do not count it. */
  loja?: 1;
  /** Both are absent on a new piece. */
  dur?: number;
  durMax?: number;
  pet?: StowedPet;
  /** A decoded treasure map and its spot. */
  decoded?: boolean;
  x?: number;
  z?: number;
  /** Seconds of light left in a torch. */
  burn?: number;
}

/** One entry of a bag, a bank, a chest, a corpse, a trade or the mail. */
export interface ItemStack extends ItemPiece {
  /** At least 1; always 1 for what does not stack. */
  qty: number;
}

/** What a character wears. A missing slot is an empty one; a loaded record always has the first four. */
export type Equipment = { [slot in GearSlot]?: ItemPiece | null };

/** What a character must reach to wear a piece. */
export type EquipReq =
  | { kind: "skill"; skill: string; min: number; tier: number }
  | { kind: "str" | "dex"; skill?: undefined; min: number; tier: number };

// ---- trade and work -------------------------------------------------------------------------------------------------

export interface StationDef {
  readonly name: string;
  /** Label of the interact button. */
  readonly verb: string;
  /** Stands only in this area. */
  readonly area?: string;
  /** Stands only on the personal island. */
  readonly ilha?: true;
}

export interface RecipeDef {
  readonly id: string;
  readonly station: string;
  readonly skill: string;
  readonly diff: number;
  readonly in: Amounts;
  readonly out: readonly [string, number];
  /** Turns a raw resource into its worked form: no tool needed, little skill gained. */
  readonly conv?: true;
  /** Jewellery and cloaks: never of a chosen material. */
  readonly fixo?: true;
  /** Tier of the tool and of the panel's tab, for recipes without a family. */
  readonly matTier?: number;
  /** A spell that must be in the book. */
  readonly needSpell?: string;
  readonly mana?: number;
  /** Family whose better materials can replace `base`. */
  readonly fam?: MatFamily;
  readonly base?: string;
  readonly metal?: true;
}

/** A recipe worked in a chosen material. */
export interface RecipeCost {
  ins: Amounts;
  diff: number;
  tier: number;
}

export type VendorRole = "mercador" | "ferreiro" | "arcano" | "arquiteto" | "estabulo";

/** Parts of a townsperson's look that a table may set; the rest comes from the defaults of people. */
export interface PersonLook {
  readonly sex?: "male" | "female";
  readonly cloth?: number;
  readonly hair?: number;
  readonly mantle?: number;
  readonly cape?: number;
  readonly beard?: true;
}

export interface VendorDef {
  readonly name: string;
  /** Service marker over the head; absent shows "mercador". */
  readonly role?: VendorRole;
  readonly desc: string;
  readonly stock: readonly string[];
  /** Area of the outpost where the vendor stands; absent in the valley's town. */
  readonly post?: string;
  readonly priceMult?: number;
  /** The vendor repairs, at this factor on the repair cost. */
  readonly repair?: number;
  /** Factors on what the vendor pays. */
  readonly buyMult?: { readonly [item: string]: number };
  /** Tamed mounts, and young farm animals, for gold. */
  readonly pets?: { readonly [creature: string]: number };
  readonly farm?: { readonly [animal: string]: number };
  /** A fixed stand: world metres, facing in radians. */
  readonly at?: {
    readonly x: number;
    readonly z: number;
    readonly rot: number;
    readonly look: PersonLook;
    /** Models in the right and the left hand. */
    readonly held?: readonly [string | null, string | null];
  };
}

/** A contract of the town's quartermaster. */
export interface QuestDef {
  /** 1 to 5: offered to players who reach it. */
  readonly tier: number;
  readonly kind: "kill" | "deliver" | "craft";
  /** Kill: any of these creature types counts. */
  readonly targets?: readonly string[];
  /** Kill: the targets roam in packs. */
  readonly pack?: true;
  /** Deliver, craft: the item to hand in. */
  readonly item_id?: string;
  /** Craft: least tier of each piece. */
  readonly mt?: number;
  readonly n: number;
  readonly name: string;
  readonly desc: string;
  readonly gold: number;
  readonly fame: number;
  readonly karma: number;
  readonly item?: readonly [string, number];
}

export interface TreasureDef {
  /** Cartography that the map is made for. */
  readonly carto: number;
  /** Area where the X lies; null for the valley. */
  readonly region: string | null;
  readonly guards: readonly string[];
  readonly gold: Range;
  /** Loot token of the scrolls' circles: "@scroll1-3". */
  readonly scrolls: string;
  /** Metals of the chest's ingots and weapons. */
  readonly mats: readonly string[];
  /** Pearls. */
  readonly gems: Range;
  /** Chance of one power scroll. */
  readonly power?: number;
}

// ---- the island -----------------------------------------------------------------------------------------------------

export interface CropDef {
  readonly seed: string;
  readonly item: string;
  readonly q: Range;
  readonly skill: string;
  /** Least skill to plant. */
  readonly diff: number;
  /** Least island level to plant. */
  readonly nivel: number;
  /** Which plant the plot shows. */
  readonly arte: "trigo" | "nabo" | "erva";
  /** Colour of the bush. */
  readonly cor?: number;
}

/** A farm animal. Its days are the island's: twenty real hours each. */
export interface FarmDef {
  /** Feed units a day. */
  readonly racao: number;
  /** Fed days until a young one is grown. */
  readonly cresce: number;
  /** Days a pair takes to breed. */
  readonly cria: number;
  /** What a fed adult gives a day. */
  readonly prod?: Amounts;
  /** Shears are needed to collect it. */
  readonly tosquia?: true;
  /** Manure a day. */
  readonly esterco: number;
  readonly diff: number;
  /** Name of the young. */
  readonly filhote: string;
  /** Price of a young one at a stable. */
  readonly preco?: number;
  /** A mount species: never an item while young. */
  readonly montaria?: true;
}

export interface IslandStationDef {
  readonly name: string;
  readonly gold: number;
  readonly in: Amounts;
  /** Least island level; absent counts as 1. */
  readonly nivel?: number;
}

// ---- creatures ------------------------------------------------------------------------------------------------------

/** [item id or token, chance, least, most]; both counts are 1 when absent. Tokens: @reagent @scrollA-B @weapon @power. */
export type LootEntry = readonly [item: string, chance: number, min?: number, max?: number];

export type Tint = readonly [number, number, number];

/** One creature type. Rules take the definition and never its id: changed copies stand in for it. */
export interface CreatureDef {
  readonly name: string;
  readonly hp: number;
  readonly dmg: Range;
  readonly armor: number;
  /** 1 to 115: chances to hit, difficulty of the gains, strength of spells, fame, tier of the loot. */
  readonly level: number;
  /** Metres a second. */
  readonly speed: number;
  /** Metres within which it notices a prey; 0 never starts a fight. */
  readonly aggro: number;
  /** Attack range in metres, the base of its reach; 0 counts as 1.5. */
  readonly range: number;
  /** Seconds between two attacks. */
  readonly atk: number;
  readonly model: string;
  readonly loot: readonly LootEntry[];
  readonly gold: Range;
  /** Seconds until it comes back, unless its zone says otherwise; 0 counts as 60. */
  readonly respawn: number;

  /** Size of the model; 0 or absent counts as 1. */
  readonly scale?: number;
  /** Magic resistance in percent. */
  readonly resist?: number;
  /** Multipliers of the model's colours; all at 1.5 or more take its greyscale texture. */
  readonly tint?: Tint;
  /** Colour of its glowing parts. */
  readonly glow?: number;
  /** Taming skill it asks for, and follower slots it takes. Null on copies that cannot be tamed. */
  readonly tame?: { readonly min: number; readonly slots: number } | null;
  readonly boss?: true;
  /** Upper bound of its loot tier. */
  readonly tierCap?: number;
  /** Spells it casts in a fight. */
  readonly magic?: string | readonly string[];
  readonly undead?: true;
  /** Peaceful until provoked. */
  readonly passive?: true;
  /** Runs when hit. */
  readonly flee?: true;
  readonly poison?: { readonly chance: number; readonly dps: number; readonly t: number };
  /** Hit points a second while hurt. */
  readonly regen?: number;
  readonly breath?: { readonly dmg: Range; readonly cd: number; readonly range: number; readonly frost?: true };
  /** Starts fights only at night. */
  readonly night?: true;
  /** Can be ridden: factor on the rider's speed. */
  readonly mount?: number;
  /** Chance that a strong hit throws the rider; absent counts as 0.06. */
  readonly knock?: number;
  readonly rideBonus?: { readonly dmg: number; readonly spell: number; readonly mana: number; readonly regen: number };
  /** Carries goods. */
  readonly pack?: true;
  /** Can wear barding. */
  readonly barding?: true;
  readonly farm?: true;
  /** Made by a spell: never saved, no loot. */
  readonly summoned?: true;
  /** Model, size and colours of the animal it rides. */
  readonly steed?: string;
  readonly steedScale?: number;
  readonly steedTint?: Tint;
  /** Item that the player receives for killing it in its dungeon. */
  readonly key?: string;
  /** Only on the marked copy of a definition: the copy's mark and the colour it glows in. */
  readonly marked?: true;
  readonly markGlow?: number;
}
