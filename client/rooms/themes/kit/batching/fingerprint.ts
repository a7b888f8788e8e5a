export function fingerprint(numbers: Float32Array): number {
  const bits = new Int32Array(numbers.buffer, numbers.byteOffset, numbers.length);
  let print = 0x811c9dc5;
  for (const word of bits) {
    print = Math.imul(print ^ word, 0x01000193);
    // In round numbers, the lower half of the bits is all zeros, so mix in the upper half.
    print ^= print >>> 15;
  }
  return print;
}
