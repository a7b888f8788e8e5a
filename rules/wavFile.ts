const HEADER_BYTES = 44;
const SAMPLE_BYTES = 2;
const LOUDEST = 32_767;

/** Returns the samples as a 16-bit mono WAV file. Samples go from -1 to 1, and are clipped beyond that. */
export function createWavFile(samples: Float32Array, sampleRate: number): Uint8Array<ArrayBuffer> {
  const dataBytes = samples.length * SAMPLE_BYTES;
  const bytes = new Uint8Array(HEADER_BYTES + dataBytes);
  const file = new DataView(bytes.buffer);
  const text = (at: number, letters: string) => bytes.set(new TextEncoder().encode(letters), at);

  text(0, 'RIFF');
  file.setUint32(4, bytes.length - 8, true);
  text(8, 'WAVEfmt ');
  file.setUint32(16, 16, true); // Length of the format block that follows.
  file.setUint16(20, 1, true); // Uncompressed integer samples (PCM).
  file.setUint16(22, 1, true); // One channel.
  file.setUint32(24, sampleRate, true);
  file.setUint32(28, sampleRate * SAMPLE_BYTES, true);
  file.setUint16(32, SAMPLE_BYTES, true);
  file.setUint16(34, SAMPLE_BYTES * 8, true);
  text(36, 'data');
  file.setUint32(40, dataBytes, true);
  samples.forEach((sample, i) => {
    const limited = Math.max(-1, Math.min(1, sample));
    file.setInt16(HEADER_BYTES + i * SAMPLE_BYTES, Math.round(limited * LOUDEST), true);
  });
  return bytes;
}
