const BARS = 17;

/** The wave of a recording, in pixels for each bar. It is drawn from the address, and so always the same for one recording. */
export function waveformBars(url: string): readonly number[] {
  let hash = 0;
  for (const letter of url) hash = (Math.imul(hash, 31) + letter.charCodeAt(0)) >>> 0;
  return Array.from({ length: BARS }, (_, bar) => 6 + (((hash >>> bar) + 7 * bar) % 17));
}
