/** What the world map says of each area. The island is not on it. */
import { table } from "../../base/table";
import { ofLands } from "../../data/lands/lands";
import type { MundiInfo } from "./types";

export const VALE_MUNDI: MundiInfo = {
  x: 1.2,
  y: 1,
  tier: "1–2",
  liga: ["coast", "ash", "covas"],
  recursos:
    "Pinho e carvalho, ferro nos Montes de Ferro, ervas, caça e o Lago Espelhado (peixe até T3). Banco, casas, mercado e todos os ofícios na Vila de Aurora.",
  perigos:
    "Lobos e ursos no Bosque Verdejante, mortos-vivos no Cemitério Esquecido, e o Acampamento Orc. Ordeiro: morrer só desgasta o equipamento.",
};

/** By area key. Positions are the map's own: x grows eastward, y southward. */
export const MUNDI = table<MundiInfo>(
  ofLands(({ map }) => map.entry, ["coast", "grutas", "covas", "dungeon", "ash", "forja", "swamp", "ice"]),
);
