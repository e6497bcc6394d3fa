/** Maps 0..1 onto 0..1, slow at both ends. */
export const easeInOutQuad = (x: number): number => (x < 0.5 ? 2 * x * x : 1 - (2 - 2 * x) ** 2 / 2);
