/** Tells numbers from other numbers: the same ones always give the same. Each start gives an answer of its own. */
export function fingerprint(numbers: Float32Array, start = 0): number {
  const bits = new Int32Array(numbers.buffer, numbers.byteOffset, numbers.length);
  let print = start ^ 0x811c9dc5;
  for (const word of bits) {
    print = Math.imul(print ^ word, 0x01000193);
    // Round numbers have nothing in their lower half.
    print ^= print >>> 15;
  }
  return print;
}
