import { type Table, table } from "../base/table";
import type { ModelOpts } from "./types";

/**
 * What tells one creature from the others that share its body, besides size and colour. A raider's collar has the one colour
 * that his land's ground has not: by it he is seen from above.
 */
const MARKS: Table<ModelOpts> = table<ModelOpts>(
  Object.entries({
    // The goblins' chief wears what he took; the scout hides under leather.
    grakk: {
      helm: "metal",
      horns: true,
      helmColor: 0x6a5a40,
      pauldron: "metal",
      metalColor: 0x7a6a4a,
      mantle: 0x4a2e1c,
    },
    goblin_batedor: { pauldron: null, mantle: 0xc08a34, cloth: 0x39422a },

    orc_rubro: { hairStyle: "bald", mantle: 0x5a2a1c },
    gorvak: {
      hairStyle: "bald",
      chest: "metal",
      chestColor: 0x4a3430,
      helm: "metal",
      helmColor: 0x3a2c2a,
      horns: true,
      spikes: true,
    },

    saqueador: { chest: "leather", hairStyle: "rabo", mantle: 0xc8502f },
    bandido: { helm: "leather", mantle: 0xf0e2b4, cloth: 0x3c4630, hairStyle: "long" },
    salteador: {
      hairStyle: "mohawk",
      chest: "leather",
      pauldron: "leather",
      beard: "goatee",
      cloth: 0x6a3424,
      mantle: 0x58e8dc,
    },
    saqueador_estepe: { hairStyle: "tranca", beard: "full", mantle: 0xc83a2a, pants: 0x5a4a34 },
    cavaleiro_estepe: { helm: "metal", helmColor: 0x7a7060, chest: "chain", mantle: 0xc83a2a },
    atama: { helm: "metal", horns: true, chest: "metal", pauldron: "metal", spikes: true, beard: "full" },

    afogado: { hairStyle: "long", hair: 0x24382c, cloth: 0x2c4038 },
    carnical: { hairStyle: "bald" },
    carnical_brejo: { hairStyle: "long", hair: 0x2a3420 },
    rei_carnical: {
      hairStyle: "bald",
      helm: "metal",
      helmColor: 0xa08030,
      horns: true,
      mantle: 0x3a1c24,
      pauldron: "metal",
    },
    carnical_geada: { hairStyle: "long", hair: 0xc8d4e0, mantle: 0x8a5ad0 },

    lich_geada: { robe: 0x2c4a66 },
    arauto_geada: { robe: 0x6a8098 },
    velmorath: { robe: 0x3c0c14 },

    bruxa_anciao: { hair: 0xd8d4c8, mantle: 0x4a5a2a },
    brania: { hair: 0xe8e4d8, cloth: 0x2c3a20, mantle: 0x5a4a2c, pauldron: "leather" },
    bruxa_geada: { hair: 0xe8f0f8, cloth: 0x3a4a60, mantle: 0xc8d4e0 },
  } satisfies { [type: string]: ModelOpts }),
);

export const creatureMark = (type: string): ModelOpts | undefined => MARKS[type];
