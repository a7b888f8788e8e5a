import type { NowType } from '#contract/people/profiles.ts';

/** The kinds of "right now" lines on a profile. */
export const NOW_TYPES = [
  { id: 'reading', icon: '📖', verb: 'Reading' },
  { id: 'playing', icon: '🎮', verb: 'Playing' },
  { id: 'watching', icon: '🎬', verb: 'Watching' },
  { id: 'listening', icon: '🎧', verb: 'Listening to' },
] as const satisfies readonly { id: NowType; icon: string; verb: string }[];

export const NOW_PLACEHOLDERS: Readonly<Record<NowType, string>> = {
  reading: 'e.g. The Hobbit',
  playing: 'e.g. Stardew Valley',
  watching: 'e.g. Spirited Away',
  listening: 'e.g. Lo-fi beats',
};

/** Describes what a person is doing, such as `📖 Reading The Hobbit`. Null if they haven't written anything. */
export function nowLineText(nowType: NowType | null, nowText: string | null): string | null {
  if (!nowText) return null;
  const { icon, verb } = NOW_TYPES.find(({ id }) => id === nowType) ?? NOW_TYPES[0];
  return `${icon} ${verb} ${nowText}`;
}
