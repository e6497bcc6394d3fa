/** A number that may be written into the game. Typed text and NaN are refused before anything changes. */
export function realNumber(value: unknown): number {
  if (typeof value !== "number" || !Number.isFinite(value)) throw new Error("número inválido");
  return value;
}
