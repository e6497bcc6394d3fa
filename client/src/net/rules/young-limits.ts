/** Who has played so many hours, or learnt so much, is no newcomer any more. */
export const YOUNG_LIMITS = { hours: 25, skills: 400 };
