/** A WAV file of 16 bits a sample. What is beyond full scale is cut off, as a sound card would. */
export function wavFile(channels: readonly Float32Array[], rate: number): Uint8Array<ArrayBuffer> {
  const frames = channels[0]?.length ?? 0;
  // Two bytes a sample: 48000 frames on two channels take 192000 bytes. Without channels only the
  // header of 44 bytes remains.
  const bytes = frames * channels.length * 2;
  const view = new DataView(new ArrayBuffer(44 + bytes));
  const text = (at: number, word: string): void => {
    for (let i = 0; i < word.length; i++) view.setUint8(at + i, word.charCodeAt(i));
  };
  text(0, "RIFF");
  // This size leaves out the first 8 bytes of the file. The flag true writes the low byte first,
  // as WAV demands.
  view.setUint32(4, 36 + bytes, true);
  text(8, "WAVEfmt ");
  view.setUint32(16, 16, true);
  view.setUint16(20, 1, true);
  view.setUint16(22, channels.length, true);
  view.setUint32(24, rate, true);
  view.setUint32(28, rate * channels.length * 2, true);
  view.setUint16(32, channels.length * 2, true);
  view.setUint16(34, 16, true);
  text(36, "data");
  view.setUint32(40, bytes, true);
  // An Int16Array must begin at an even offset, which 44 is. Channels are interleaved by frame, so
  // none may be shorter than the first.
  const samples = new Int16Array(view.buffer, 44);
  for (let i = 0; i < frames; i++)
    for (let c = 0; c < channels.length; c++)
      samples[i * channels.length + c] = Math.round(Math.min(1, Math.max(-1, channels[c]![i]!)) * 32767);
  return new Uint8Array(view.buffer);
}
