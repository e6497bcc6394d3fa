import { table, tableOf } from "../../base/table";
import type { MatFamily, StationDef } from "../types";

/** Every kind of work point. Those without a place stand in the valley's town, and again in outposts. */
export const STATIONS = tableOf<StationDef>()({
  forja: { name: "Fornalha", verb: "Fundir" },
  bigorna: { name: "Bigorna", verb: "Forjar" },
  bancada: { name: "Bancada de Carpinteiro e Arqueiro", verb: "Carpintaria" },
  fogueira: { name: "Fogueira", verb: "Cozinhar" },
  alquimia: { name: "Mesa de Alquimia", verb: "Alquimia" },
  tear: { name: "Tear de Alfaiate", verb: "Costurar" },
  escriba: { name: "Mesa do Escriba", verb: "Inscrever" },
  vendedor: { name: "Barraca do Mercador", verb: "Negociar" },
  santuario: { name: "Santuário da Aurora", verb: "Rezar" },
  moinho: { name: "Moinho de Varga", verb: "Moer trigo", area: "varga" },
  mo: { name: "Mó de Mão", verb: "Moer trigo", ilha: true },
});

/** Skill of a recipe → kind of tool that its better materials ask for. The other skills never need one. */
export const CRAFT_TOOL = table({
  ferraria: "ferraria",
  carpintaria: "carpintaria",
  arcoaria: "carpintaria",
  alfaiataria: "alfaiataria",
  inscricao: "magia",
});

/** Kind of crafting tool → what the player reads. Within a sentence it is written small. */
export const CRAFT_TOOL_NAMES = table({
  ferraria: "Martelo de Ferreiro",
  carpintaria: "Serrote",
  alfaiataria: "Tesoura",
  magia: "Grimório",
});

/** Stations that work a family of materials, and mend what is made of it. */
export const STATION_FAMILY = tableOf<MatFamily>()({ bigorna: "metal", bancada: "madeira", tear: "couro" });

/** How one works at a station; at the others one bends over a table. */
export const STATION_WORK = table({ forja: "smith", bigorna: "smith", bancada: "carp", fogueira: "cook" });
