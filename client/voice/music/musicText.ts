import type { MusicState } from '#contract/voice/music.ts';
import { formatHms } from '#core/text/format.ts';

/** Returns the line below the title, for example `Playing · 4:12 · Kofi · +2 queued`. */
export function getMusicLine({ current, queue, paused }: MusicState): string {
  return [
    paused ? 'Paused' : 'Playing',
    formatHms(current?.durationSeconds),
    current?.requestedByName,
    queue.length > 0 && `+${queue.length} queued`,
  ]
    .filter(Boolean)
    .join(' · ');
}
