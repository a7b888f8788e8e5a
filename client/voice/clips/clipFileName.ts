import { cutText } from '#rules/text/cutText.ts';

/** For example, `clip-Ann_Lee-2026-03-01-18-05-09.webm`. The time is in UTC. */
export function getClipFileName(name: string, at: Date): string {
  const plain = cutText(name.replace(/[^\p{L}\p{N}_-]+/gu, '_'), 40);
  return `clip-${plain}-${at.toISOString().slice(0, 19).replace(/[T:]/g, '-')}.webm`;
}
