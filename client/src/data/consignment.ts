/** Goods left for sale with the broker of the town square. */
export const CONSIGN = {
  name: "Corretora Vera",
  /** Where she stands: metres of the world, facing in radians. */
  npc: { x: 5.4, z: -12.1, rot: -0.35 },
  /** Percent of the price that she keeps. */
  fee: 5,
  /** Offers of one character at once. */
  max: 8,
  priceMax: 1_000_000,
};

/** Gold that the seller does not get, rounded up. */
export const consignFee = (price: number): number => Math.ceil((price * CONSIGN.fee) / 100);

export const validConsignPrice = (price: unknown): price is number =>
  Number.isInteger(price) && (price as number) >= 1 && (price as number) <= CONSIGN.priceMax;
