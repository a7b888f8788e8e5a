import { cutText } from '#rules/text/cutText.ts';

/** Returns a name such as `clip-Ann_Lee-2026-03-01-18-05-09.webm`, with the time in UTC. */
export function getClipFileName(name: string, at: Date): string {
  const plain = cutText(name.replace(/[^\p{L}\p{N}_-]+/gu, '_'), 40);
  return `clip-${plain}-${at.toISOString().slice(0, 19).replace(/[T:]/g, '-')}.webm`;
}
