/** The iron grate before the Ossário, in the depth of the crypts. */
export const OSSUARY = {
  /** The item that opens it from outside. */
  key: "chave_osso",
  /** Seconds that it stays up. */
  open: 60,
  /** Metres from the grate within which the key works. */
  range: 4.5,
} as const;

export const OSSUARY_TEXTS = {
  locked: "A porta está trancada por ossos. Você precisa da Chave de Osso: a Sentinela de Ossos a carrega.",
  entry: "Criptas de Vel'Morath · T4 · área vermelha: aqui você pode sofrer ataques e perder o que carrega.",
} as const;
