import type { MusicState } from '#contract/talk/music.ts';
import { twoDigits } from '#core/format.ts';

/** Such as 1:02:05 or 1:05; nothing for a length that is not known. */
export function formatHms(seconds = 0): string {
  if (!(seconds > 0)) return '';
  const whole = Math.floor(seconds);
  const hours = Math.floor(whole / 3_600);
  const minutes = Math.floor(whole / 60) % 60;
  const rest = twoDigits(whole % 60);
  return hours > 0 ? `${hours}:${twoDigits(minutes)}:${rest}` : `${minutes}:${rest}`;
}

/** What stands below the title: `Playing · 4:12 · Kofi · +2 queued`. */
export function musicLine({ current, queue, paused }: MusicState): string {
  return [
    paused ? 'Paused' : 'Playing',
    formatHms(current?.durationSeconds),
    current?.requestedByName,
    queue.length > 0 && `+${queue.length} queued`,
  ]
    .filter(Boolean)
    .join(' · ');
}
