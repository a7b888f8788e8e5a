/*
 * Checks the radar's two pure functions without rendering anything. The first test feeds
 * `getRadarPeople` hand-made presence sets and compares status, activity and order. The second
 * runs `getRadarBoardText` on variations of one owner board, matching only part of the text each
 * time.
 */
import { expect, test } from 'vitest';
import type { PublicUser } from '#contract/people/session.ts';
import type { Channel } from '#contract/places/servers.ts';
import { getRadarBoardText, getRadarPeople } from './radar.ts';

const friend = (id: string) => ({ id, displayName: id }) as PublicUser;

test('lists friends who are online, with everything they are doing', () => {
  // `gone` has an activity but is in no presence set, and `stranger` is online but no friend, so
  // both drop out. `busy` is away and on do not disturb at once, and the latter wins.
  const people = getRadarPeople({
    friends: ['ines', 'away', 'gone', 'busy', 'calm'].map(friend),
    online: new Set(['calm', 'busy', 'ines', 'away', 'stranger']),
    away: new Set(['busy', 'away']),
    dnd: new Set(['busy']),
    denUsers: new Set(['ines']),
    activities: { ines: 'Harbor Days', gone: 'Chess' },
    spotifyActivities: { away: { title: 'Paper boats', artist: 'Lantern Choir' }, busy: { title: 'Hum' } },
    rooms: [{ channel: { name: 'Attic' } as Channel, userIds: ['busy'] }],
  });
  // The order is that of `friends`, not of the `online` set, which starts with `calm`.
  expect(people.map(({ id, status, activity }) => [id, status, activity])).toEqual([
    ['ines', 'Online', 'In My Room / Playing Harbor Days'],
    ['away', 'Away', 'Paper boats - Lantern Choir'],
    ['busy', 'Do not disturb', 'Hum / In Attic'],
    ['calm', 'Online', ''],
  ]);
});

const person = (displayName: string, activity = '') => ({ displayName, activity, status: 'Away' as const });
/**
 * Four people against a limit of three: Kofi is counted but gets no line.
 */
const owner = {
  isOwner: true,
  connected: true,
  people: [person('Ines', 'In Attic'), person('Theo'), person('Noor'), person('Kofi')],
  roomCount: 1,
  loading: false,
  error: '',
};

test.each([
  [owner, '4 friends online / 1 live room\nInes - In Attic\nTheo - Away\nNoor - Away\nClick screen'],
  [{ ...owner, people: [], roomCount: 2 }, '0 friends online / 2 live rooms\nClick screen'],
  [{ ...owner, people: [], loading: true }, '0 friends online / loading rooms...\nClick screen'],
  [{ ...owner, people: [], error: 'No' }, '0 friends online / rooms unavailable\nClick screen'],
  [{ ...owner, connected: false }, 'Reconnecting...\nLive status'],
  [{ ...owner, isOwner: false }, 'Your room, your people\nA private dashboard'],
])('the screens in a den show live data to the owner, and none to visitors', (board, text) => {
  expect(getRadarBoardText(board)).toContain(text);
});
