/** Start-up tells its steps as texts; here they become one overall percentage. */

/** [part of the text, from %, to %], in the order of the steps. The first match counts. */
export const LOADING_STEPS: readonly (readonly [pattern: string, from: number, to: number])[] = [
  ["Preparando", 2, 2],
  ["Forjando texturas", 2, 20],
  ["texturas realistas", 20, 40],
  ["Carregando modelos", 40, 52],
  ["Esculpindo", 54, 54],
  ["Erguendo", 57, 57],
  ["Plantando", 60, 60],
  ["passagens", 64, 64],
  ["Desenhando", 67, 67],
  ["Carregando personagens", 68, 96],
  ["Iluminando", 97, 97],
];

/** Overall percentage of a step text, not yet kept within 100; null when no step is known by it. */
export function stepProgress(text: string): number | null {
  const step = LOADING_STEPS.find(([pattern]) => text.includes(pattern));
  if (!step) return null;
  const within = Number(/(\d+)%/.exec(text)?.[1] ?? 0);
  return step[1] + ((step[2] - step[1]) * within) / 100;
}

/** The step without its own percentage: the bar already shows one. */
export const stepLabel = (text: string): string => text.replace(/\s+\d+%\s*$/, "").trim();
