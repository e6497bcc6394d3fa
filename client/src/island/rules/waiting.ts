/** A waiting time in words: "agora", "35 min", "10 h", "9 h 59 min". */
export function fmtWait(ms: number): string {
  if (!(ms > 0)) return "agora";
  const minutes = Math.ceil(ms / 60_000);
  const hours = Math.floor(minutes / 60);
  if (!hours) return `${minutes} min`;
  return minutes % 60 ? `${hours} h ${minutes % 60} min` : `${hours} h`;
}
