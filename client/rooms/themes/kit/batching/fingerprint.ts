/** Returns a hash of the numbers. Different `start` values return different hashes. */
export function fingerprint(numbers: Float32Array, start = 0): number {
  const bits = new Int32Array(numbers.buffer, numbers.byteOffset, numbers.length);
  let print = start ^ 0x811c9dc5;
  for (const word of bits) {
    print = Math.imul(print ^ word, 0x01000193);
    // The lower half of round numbers is all zeros.
    print ^= print >>> 15;
  }
  return print;
}
