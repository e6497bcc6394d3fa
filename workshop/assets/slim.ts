/** What a reader supposes anyway, by the name of the field. */
const USUAL: Readonly<Record<string, unknown>> = { normalized: false, byteOffset: 0, interpolation: "LINEAR" };

/** Digits behind the point: a hundredth of a millimetre, or of a degree. */
const PLACES = 5;

interface Header {
  accessors?: { name?: string }[];
}

const CHUNK_HEAD = 8;
const FILE_HEAD = 12;

/**
 * Shortens the text at the head of a binary model file: a body with many motions is half text. Nothing that the game
 * reads is lost.
 */
export function slim(file: Uint8Array): Uint8Array {
  const from = new DataView(file.buffer, file.byteOffset, file.byteLength);
  const start = FILE_HEAD + CHUNK_HEAD;
  const end = start + from.getUint32(FILE_HEAD, true);
  const header = JSON.parse(new TextDecoder().decode(file.subarray(start, end))) as Header;
  for (const accessor of header.accessors ?? []) delete accessor.name;
  const text = JSON.stringify(header, (key, value) => {
    if (key in USUAL && value === USUAL[key]) return undefined;
    return typeof value === "number" ? Number(value.toFixed(PLACES)) : value;
  });
  const bytes = new TextEncoder().encode(text);
  const length = Math.ceil(bytes.length / 4) * 4;
  const rest = file.subarray(end);
  const made = new Uint8Array(start + length + rest.length).fill(0x20, start, start + length);
  made.set(file.subarray(0, start));
  made.set(bytes, start);
  made.set(rest, start + length);
  const to = new DataView(made.buffer);
  to.setUint32(8, made.length, true);
  to.setUint32(FILE_HEAD, length, true);
  return made;
}
