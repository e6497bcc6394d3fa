const ESCAPES: Record<string, string> = { "&": "&amp;", "<": "&lt;", ">": "&gt;", '"': "&quot;", "'": "&#39;" };

/** Makes outside text safe inside markup, attributes included. */
export const escapeHtml = (text: unknown): string => String(text ?? "").replace(/[&<>"']/g, (c) => ESCAPES[c] ?? c);

/** The same text as it begins a sentence. */
export const capital = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/** A colour number as style text: 0xff8800 gives "#ff8800". */
export const colorHex = (color: number): string => `#${(color & 0xffffff).toString(16).padStart(6, "0")}`;

/** A whole number as the player writes it: "7.500". The browser's own way first loads what it knows of all languages. */
export const grouped = (n: number): string => String(Math.round(n)).replace(/\B(?=(\d{3})+$)/g, ".");

/** A number with so many decimals as the player writes it: "84,1". */
export const decimal = (value: number, digits = 1): string => value.toFixed(digits).replace(".", ",");

/** The same without zeros at its end: "0,1", but "4". */
export const brief = (value: number, digits = 1): string => String(Number(value.toFixed(digits))).replace(".", ",");
