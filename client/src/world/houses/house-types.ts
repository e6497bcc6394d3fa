/*
 * A fixed table of what each kind of house costs, covers and stores; `buildHouse` takes `w` and
 * `d` from it, though the tower's walls keep measures of their own.
 */
import { table } from "../../base/table";

export interface HouseType {
  readonly name: string;
  readonly price: number;
  /** Width and depth, metres. */
  readonly w: number;
  readonly d: number;
  /** Places in the chest. */
  readonly slots: number;
}

export type HouseKind = "cabana" | "casa" | "torre";

export const HOUSE_TYPES = table<HouseKind, HouseType>({
  cabana: { name: "Cabana de Madeira", price: 2500, w: 6, d: 5, slots: 40 },
  casa: { name: "Casa de Pedra e Enxaimel", price: 6000, w: 8, d: 7, slots: 80 },
  torre: { name: "Torre de Pedra", price: 15000, w: 7.2, d: 7.2, slots: 125 },
});
