/** What a player's device has trouble with, told from the frame rates of the performance test. */

export interface PerfVerdict {
  causa: string;
  texto: string;
  ganhos: string[];
}

export const PERF_LABELS = {
  normal: "normal",
  metade: "metade da resolução",
  reflexo: "sem reflexo do céu",
  sombra: "sem sombra (passada)",
  particulas: "sem partículas",
  musica: "sem música",
  som: "sem som",
  cpu: "sem desenhar (só CPU)",
} as const;

export type PerfKey = keyof typeof PERF_LABELS;

/** By how much the game must run faster without something before that is to blame; the first one wins a tie. */
const SUSPECTS: readonly (readonly [key: PerfKey, threshold: number, text: string])[] = [
  ["som", 1.15, "processador: o áudio (toda a thread de som)"],
  ["musica", 1.15, "processador: a trilha sintetizada (música e camada de combate)"],
  ["particulas", 1.15, "partículas (envio à placa e preenchimento)"],
  ["sombra", 1.2, "placa de vídeo: a passada de sombra"],
  ["metade", 1.5, "placa de vídeo: pixels (resolução)"],
  ["reflexo", 1.3, "placa de vídeo: materiais (reflexo)"],
];

/** Below this gain the processor has no time left even when nothing is drawn. */
const IDLE_GAIN = 1.4;

const percent = (gain: number): number => Math.round((gain - 1) * 100);

export function diagnoseBottleneck(fps: { readonly [key in PerfKey]?: number }): PerfVerdict {
  const base = fps.normal || 1;
  const measured = SUSPECTS.flatMap(([key, threshold, text]) => {
    const rate = fps[key];
    if (rate === undefined) return [];
    const gain = rate / base;
    return [{ key, text, gain, score: (gain - 1) / (threshold - 1) }];
  }).sort((a, b) => b.score - a.score);
  const ganhos = measured
    .filter(({ gain }) => gain >= 1.05)
    .map(({ key, gain }) => `${PERF_LABELS[key]} +${percent(gain)}%`);
  const worst = measured[0];
  if (worst && worst.score >= 1)
    return { causa: worst.key, texto: `Gargalo: ${worst.text} (+${percent(worst.gain)}% sem isso).`, ganhos };
  if (fps.cpu !== undefined && fps.cpu / base < IDLE_GAIN)
    return { causa: "cpu", texto: "Gargalo: processador (CPU) — lógica do jogo e preparo do desenho.", ganhos };
  return { causa: "geometria", texto: "Gargalo: placa de vídeo (geometria/quantidade).", ganhos };
}
