/** The look of people, as plain values. */

/** How a piece of armour looks. Also the material of shoulder guards ("leather" or "metal"). */
export type ArmorLook = "leather" | "chain" | "metal";

/** Body proportions, all 1 for a plain human. */
export interface Proportions {
  /** Girth of trunk and limbs, width of shoulders and hips. */
  bulk: number;
  legL: number;
  armL: number;
  headS: number;
}

/**
 * The look of a person. Every field may be absent. Colours are 24-bit RGB numbers.
 * A model keeps a copy of its own; nobody shares one record between two models.
 */
export interface ModelOpts {
  /** "human", "goblin", "zombie", "orc", "boss", "skeleton", or the key of a loaded monster body. */
  kind?: string;
  /** The id of a creature, where it differs from others of its kind. */
  creature?: string;
  /** Always the body built in code, even when a loaded one exists. */
  procedural?: boolean;
  /** Uniform scale of the whole model. */
  scale?: number;
  /** Laid over the proportions of the kind. */
  P?: Partial<Proportions>;
  skin?: number;
  /** Tunic and sleeves. */
  cloth?: number;
  pants?: number;
  leather?: number;
  metalColor?: number;
  /** Hair, brows and beard. */
  hair?: number;
  /** "mohawk", "bald", "none" or a style of character creation. */
  hairStyle?: string;
  /** true counts as "full". */
  beard?: boolean | "rala" | "full" | "goatee";
  /** Eyes that glow in `eyeColor`, with the slit pupils of a beast. */
  eyes?: boolean;
  eyeColor?: number;
  sex?: "male" | "female";
  /** A player's character: in full detail when it is one's own (true), like a villager when somebody else's (false). */
  hero?: boolean;
  pauldron?: "leather" | "metal" | null;
  /** The shoulder guard without armour; `makeHumanoid` writes it down where it is not given. */
  basePauldron?: "leather" | "metal" | null;
  spikes?: boolean;
  /** true counts as "metal". */
  chest?: ArmorLook | boolean | null;
  chestColor?: number;
  runes?: boolean;
  helm?: ArmorLook | boolean | null;
  helmColor?: number;
  horns?: boolean;
  hands?: ArmorLook | null;
  legs?: ArmorLook | null;
  feet?: ArmorLook | null;
  handsColor?: number;
  legsColor?: number;
  feetColor?: number;
  /** Material ids of the worn pieces ("ferro", "prata", ...). */
  chestMat?: string | null;
  helmMat?: string | null;
  handsMat?: string | null;
  legsMat?: string | null;
  feetMat?: string | null;
  /** Tier 1 to 5 of the worn cape. */
  manto?: number | null;
  /** A plain cape of this colour. */
  cape?: number;
  /** A rolled collar of this colour. */
  mantle?: number;
  /** A face that has seen many winters. */
  old?: true;
  /** Skeletons only: a robe with hood. */
  robe?: number;
  /** Every piece glows at least this much. */
  emisAll?: number;
  /** Bookkeeping of the caller: the signature of the equipment shown last. */
  _tint?: string;
}
