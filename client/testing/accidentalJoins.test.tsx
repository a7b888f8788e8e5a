// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PublicUser, User } from '#contract/people/session.ts';
import type { ServerEvent } from '#contract/places/events.ts';
import { useVoicePresence } from '#core/people/voicePresence.ts';
import { EventCard } from '#events/EventCard.tsx';
import { Mascot } from '#home/hero/Mascot.tsx';
import { hasJustShifted } from '#ui/layoutShifts.ts';
import { GamePingToast } from '#workspace/notices/FriendActivity.tsx';

// React's `act` logs a warning on each use unless this global is true.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

/**
 * The casts let the tests supply just the fields they set here, so a component that starts to read
 * another field of the user gets undefined without a type error.
 */
const maya = { id: 'maya', userName: 'maya', displayName: 'Maya' } as PublicUser;
const soup = { locationType: 'Voice', channelId: 'attic', creator: maya, startTime: '2027-01-01T20:00Z' };
const nothing = () => undefined;

const createEventCard = (status: ServerEvent['status']) => (
  <EventCard
    event={{ ...soup, status } as ServerEvent}
    canManage={false}
    busyInterest={false}
    onOpen={nothing}
    onToggleInterest={nothing}
    onShare={nothing}
    onGoToChannel={nothing}
  />
);
const ping = <GamePingToast ping={{ friend: maya, game: 'Paper Harbor' }} />;
const createHome = (news: object) => (
  <Mascot
    user={maya as User}
    context={{ onlineFriends: 1, ...news }}
    hour={20}
    onOpenDm={nothing}
    onJoinRoom={nothing}
  />
);

beforeEach(() => {
  // Faking `performance` alone means `performance.now()` moves only through `advanceTimersByTime`,
  // while promises and real timers keep working for `act`.
  vi.useFakeTimers({ toFake: ['performance'] });
  // Don't load pictures of games.
  vi.stubGlobal('fetch', () => new Promise(nothing));
  // The store outlives a test, and the test body puts maya in a channel. Without this reset, the
  // row with the ping could start with its "Join voice" button already shown.
  useVoicePresence.setState({ users: {} });
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

// `meant` is a button in `before`, and `joins` is the button that `now` shows. In the ping row
// both elements are the same one, so there the button changes through the voice presence store
// alone.
test.each<[what: string, before: ReactNode, now: ReactNode, meant: string, joins: string]>([
  ['an event starts', createEventCard('Scheduled'), createEventCard('Active'), 'Interested', 'Go to Channel'],
  ['a friend joins a voice channel', ping, ping, 'Message', 'Join voice'],
  [
    'a message is read elsewhere',
    createHome({ dm: { from: 'Sam', count: 1 } }),
    createHome({ room: { server: 'The Back Porch', channel: 'Attic', count: 2 } }),
    'Open',
    'Join',
  ],
])('when %s, a click meant for another button does not join a voice channel', async (...row) => {
  const [, before, now, meant, joins] = row;
  document.body.innerHTML = '<div></div>';
  const root = createRoot(document.body.firstElementChild as Element);
  // Asks `hasJustShifted` about a press on the named button at the current fake time. A missing
  // button throws, so a wrong label can't pass as a press that was accepted.
  const ignoresPress = (name: string) => {
    const target = [...document.querySelectorAll('button')].find(
      ({ textContent }) => textContent?.trim() === name,
    );
    if (!target) throw new Error(`There is no button "${name}"`);
    return hasJustShifted({ target, clientX: 0, clientY: 0, timeStamp: performance.now() });
  };
  await act(() => root.render(before));
  // The first layout gets 300 ms to settle, so the first check shows that a normal press is
  // accepted.
  vi.advanceTimersByTime(300);
  expect(ignoresPress(meant)).toBe(false);
  // The store and the view change in one `act`, and the fake clock stands still. The next press
  // therefore comes 0 ms after the new button appeared.
  await act(() => {
    useVoicePresence.setState({ users: { attic: ['maya'] } });
    root.render(now);
  });
  expect(ignoresPress(joins)).toBe(true);
  // After 300 ms more the same button must work, otherwise nobody could join on purpose.
  vi.advanceTimersByTime(300);
  expect(ignoresPress(joins)).toBe(false);
  await act(() => root.unmount());
});
