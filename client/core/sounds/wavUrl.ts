import { createWavFile } from '#rules/wavFile.ts';

export const SAMPLE_RATE = 44_100;

/** Returns a data URL for a clip with one channel. */
export function wavUrl(clip: AudioBuffer): string {
  let binary = '';
  for (const byte of createWavFile(clip.getChannelData(0), SAMPLE_RATE)) binary += String.fromCharCode(byte);
  return `data:audio/wav;base64,${btoa(binary)}`;
}
