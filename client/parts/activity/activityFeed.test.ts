/*
 * Checks `mergeActivityFeed` on one mixed set of games, watched titles and current activities: the
 * order, the labels and who is left out. Times are counted back from a fixed `NOW`, so the result
 * doesn't depend on the clock.
 */
import { expect, test } from 'vitest';
import type { PublicUser } from '#contract/people/session.ts';
import { mergeActivityFeed } from './activityFeed.ts';

const NOW = Date.parse('2026-12-30T20:00:00Z');
const ago = (minutes: number) => new Date(NOW - minutes * 60_000).toISOString();
const person = (id: string) => ({ id }) as PublicUser;
const played = (userId: string, game: string, minutes: number, minutesAgo: number) => ({
  userId,
  game,
  minutes,
  lastPlayedAt: ago(minutesAgo),
});

test('lists current games first and only once, then everything else by time', () => {
  const film = { id: 'w', userId: 'ines', title: 'Small Hours', kind: 'movie', tmdbId: null } as const;
  const feed = mergeActivityFeed({
    members: ['theo', 'ines', 'jonas', 'bot'].map(person),
    games: [
      played('jonas', 'Window Farm', 59, 61),
      played('theo', 'Paper Harbor', 120, 2),
      played('theo', 'Moth Hotel', 90, 0.9),
      played('bot', 'Chess', 9, 1),
      played('stranger', 'Chess', 9, 1),
    ],
    watched: [{ ...film, poster: null, episodes: [], at: ago(8 * 24 * 60) }],
    activities: { theo: 'Paper Harbor', ines: 'Moth Hotel', jonas: 'Steam', bot: 'Chess' },
    excluded: new Set(['bot']),
    now: NOW,
  });
  // Theo's current game has a record, so it appears once, with its playtime; Ines's comes from
  // `activities` alone. Jonas gets no row for 'Steam', which doesn't count as an activity name.
  expect(feed.map(({ member, timeLabel, playing }) => [member.id, timeLabel, playing])).toEqual([
    ['theo', 'Playing now · 2h played', true],
    ['ines', 'Playing now', true],
    ['theo', 'just now · 2h played', false],
    ['jonas', '1h ago · 59m played', false],
    ['ines', '1w ago', false],
  ]);
});
