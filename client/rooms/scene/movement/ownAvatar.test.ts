/*
 * Tests how the user's own avatar combines local movement with the server's answers. `setUp`
 * replaces `session.move` with a promise that stays open until the test calls `answer`, so the
 * state between request and response can be examined. A test first changes the place or calls
 * `sitOrStand`, then calls `report` to send it, and finally answers.
 */
import { expect, test, vi } from 'vitest';
import type { RoomAvatar } from '#contract/loungeHub.ts';
import { ROOM_LAYOUTS } from '#rules/rooms/themes.ts';
import { fakeSession } from '../../testing/fakeSession.ts';
import { createEmptyPlan } from '../surroundings/roomPlan.ts';
import { getSeating } from '../surroundings/seating.ts';
import { createOwnAvatar } from './ownAvatar.ts';

const avatar = (connectionId: string, place: Partial<RoomAvatar> = {}) =>
  ({ connectionId, userId: connectionId, x: 0, z: 0, heading: 0, seat: null, ...place }) as RoomAvatar;

/** Places a person in the Night Lounge, one step away from a sofa with seats 0 and 1. */
function setUp() {
  // The person starts 1 metre from seat 0, well within the 2.2 metres in which sitting down is
  // possible.
  const seating = getSeating(ROOM_LAYOUTS.NightLounge);
  const [[x, z] = [0, 0]] = seating.seats;
  const self = avatar('me', { x, z: z + 1 });
  const { session } = fakeSession({ self, avatars: new Map([['me', self]]), layoutVersion: 1 });
  type Answer = Awaited<ReturnType<typeof session.move>>;
  const answers: ((answer: Answer) => void)[] = [];
  session.move = vi.fn(() => new Promise<Answer>(resolve => answers.push(resolve)));
  const plan = createEmptyPlan(seating);
  const sounds = { sit: vi.fn(), stand: vi.fn() };
  const onStatus = vi.fn();
  const own = createOwnAvatar({ session, plan, sounds, onStatus });
  own.follow();
  async function answer(given: Partial<RoomAvatar> | null) {
    // Answers the latest request. Null stays null and means a refusal; anything else is completed
    // to a full avatar.
    answers.pop()?.(given && avatar('me', given));
    // `send` continues in a microtask after its promise resolves, so the test has to yield before
    // it checks the result.
    await Promise.resolve();
    await Promise.resolve();
  }
  return { session, own, answer, sounds, onStatus, plan, seat: { x, z } };
}

test('the user only sits down after the server has agreed', async () => {
  const { own, answer, sounds, seat } = setUp();
  own.sitOrStand();
  // `sitOrStand` only records the wish; `report` sends it. Until the answer arrives, the place
  // must stay unchanged.
  own.report(0);
  expect(own.place).toMatchObject({ seat: null });
  expect(own.isChangingSeat).toBe(true);
  await answer({ ...seat, seat: 0 });
  expect(own.place).toMatchObject({ ...seat, seat: 0 });
  expect(sounds.sit).toHaveBeenCalledOnce();

  own.sitOrStand();
  expect(own.isGettingUp).toBe(true);
  own.report(0);
  // A refusal drops the pending change and leaves the user in seat 0.
  await answer(null);
  expect(own.place?.seat).toBe(0);
  expect(own.isChangingSeat).toBe(false);
});

test('the user only jumps to the server’s position if a step was refused or all positions were sent again', async () => {
  const { own, answer, session } = setUp();
  const walkTo = async (x: number, given: Partial<RoomAvatar> | null) => {
    // `place` returns the live object, so this moves the avatar just as walking does.
    if (own.place) own.place.x = x;
    own.report(0);
    await answer(given);
    own.follow();
    return own.place?.x;
  };
  const x = own.place?.x ?? 0;
  expect(await walkTo(x + 1, { x })).toBe(x + 1);
  // The session's own position is still x. A refused step 1 metre away is within the tolerance of
  // 1.5 and is kept, while the next one, 2 metres away, sends the user back.
  expect(await walkTo(x + 1, null)).toBe(x + 1);
  expect(await walkTo(x + 2, null)).toBe(x);

  // New data for the same connection doesn't move the user by itself; a new layout version does.
  session.self = avatar('me', { x: 5 });
  expect(own.follow()).toBe(false);
  session.layoutVersion += 1;
  expect(own.follow()).toBe(true);
  expect(own.place?.x).toBe(5);
});

test('a user without space to stand up stays seated and sees the reason, and stands if their seat is removed', () => {
  const { own, session, onStatus, plan } = setUp();
  session.self = avatar('me', { seat: 0 });
  session.layoutVersion += 1;
  own.follow();
  // Covers 20 metres in each direction, so that every spot for standing up is blocked.
  const wall = { x: 0, z: 0, cos: 1, sin: 0, halfWidth: 20, halfDepth: 20, radius: 0 };
  // The avatar keeps a reference to this plan, so it has to be changed in place.
  Object.assign(plan, { obstacles: [wall] });
  own.sitOrStand();
  expect(own.isChangingSeat).toBe(false);
  expect(onStatus).toHaveBeenCalledWith(expect.stringContaining('There is no clear space'));

  // With no seats left, `follow` frees the user without asking the server.
  Object.assign(plan, { seating: { ...plan.seating, seats: [] } });
  own.follow();
  expect(own.place?.seat).toBeNull();
});
