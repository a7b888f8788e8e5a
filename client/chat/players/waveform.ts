const BARS = 17;

/** Returns the heights of a recording's bars, in pixels. They are computed from its URL, so they are always the same. */
export function waveformBars(url: string): readonly number[] {
  let hash = 0;
  for (const letter of url) hash = (Math.imul(hash, 31) + letter.charCodeAt(0)) >>> 0;
  return Array.from({ length: BARS }, (_, bar) => 6 + (((hash >>> bar) + 7 * bar) % 17));
}
