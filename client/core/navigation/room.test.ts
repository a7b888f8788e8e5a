// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

let useRoom: typeof import('./room.ts')['useRoom'];
let confirmRoomSwitch: typeof import('./room.ts')['confirmRoomSwitch'];
let useDenVisit: typeof import('./denVisit.ts')['useDenVisit'];

async function openPage() {
  // The next imports create new stores, so no room or question is left over from the previous
  // test.
  vi.resetModules();
  ({ useRoom, confirmRoomSwitch } = await import('./room.ts'));
  ({ useDenVisit } = await import('./denVisit.ts'));
}
beforeEach(openPage);
afterEach(() => {
  vi.unstubAllGlobals();
});

/**
 * Reads the store anew at each call, because a state object that was kept would not show later
 * changes.
 */
const state = () => useRoom.getState();
const visited = () => useDenVisit.getState().open?.id;

/** Enters a room and returns the function that closes it. */
function enter(id: string) {
  // Closing also exits the room in the store, so the tests can count the calls and see the room
  // disappear.
  const close = vi.fn(() => state().exit(id));
  state().enter({ id, name: id, close });
  return close;
}

test('asks once before the user leaves a room for another', async () => {
  expect(await confirmRoomSwitch('garden', 'Garden')).toBe(true);
  enter('garden');
  expect(await confirmRoomSwitch('garden', 'Garden')).toBe(true);

  // Not awaited, because the promise stays open until `switchRequest` is resolved.
  const leaves = confirmRoomSwitch('kitchen', 'Kitchen');
  expect(state().switchRequest?.name).toBe('Kitchen');
  // While one question is open, another switch is refused at once and doesn't replace it. The
  // answer below still counts for the kitchen.
  expect(await confirmRoomSwitch('porch', 'Porch')).toBe(false);
  state().switchRequest?.resolve(true);
  expect(await leaves).toBe(true);
  expect(state()).toMatchObject({ switchRequest: null, autoEnterChannelId: 'kitchen' });

  // The room is still the garden, as agreeing to the kitchen only set `autoEnterChannelId`.
  // Leaving the garden while the question is open answers it with false.
  const asked = confirmRoomSwitch('porch', 'Porch');
  state().exit('garden');
  expect(await asked).toBe(false);
  expect(state()).toMatchObject({ room: null, switchRequest: null, autoEnterChannelId: null });
});

test('leaves a den with unsaved changes only after its owner has decided about them', async () => {
  enter('own den');
  const answers: { proceed(): void; stay?(): void }[] = [];
  const { subscribeWindowEvent } = await import('../page/windowEvents.ts');
  // Stands in for the den's owner. It cancels the event and keeps the callbacks, so the test can
  // answer later.
  const stop = subscribeWindowEvent('den:leave-request', event => {
    event.preventDefault();
    answers.push(event.detail);
  });
  // Agrees to the switch at once, so the returned promise depends only on the den's owner.
  const ask = () => {
    const answer = confirmRoomSwitch('porch', 'Porch');
    state().switchRequest?.resolve(true);
    return answer;
  };
  // The second question is possible while the first promise is pending, because `switchRequest` is
  // already null again.
  const [first, second] = [ask(), ask()];
  expect(state()).toMatchObject({ switchRequest: null, autoEnterChannelId: null });
  // Each request has callbacks of its own: staying settles only the first with false, and
  // proceeding only the second with true.
  answers[0]?.stay?.();
  answers[1]?.proceed();
  expect(await Promise.all([first, second])).toEqual([false, true]);
  expect(state().autoEnterChannelId).toBe('porch');
  stop();
});

test('visiting a den leaves the current room after the user has agreed, and only closes the tablet if the user is already in that den', async () => {
  const close = enter('garden');
  const refused = useDenVisit.getState().visit('sam', 'Sam');
  expect(state().switchRequest?.name).toBe("Sam's room");
  state().switchRequest?.resolve(false);
  await refused;
  expect([visited(), close.mock.calls.length]).toEqual([undefined, 0]);

  const visit = useDenVisit.getState().visit('sam', 'Sam');
  state().switchRequest?.resolve(true);
  await visit;
  expect([visited(), close.mock.calls.length, state().room]).toEqual(['sam', 1, null]);

  // The room has the same id as the den to visit, so the visit needs no question and must not
  // close it.
  const closeDen = enter('sam');
  state().openTablet();
  await useDenVisit.getState().visit('sam', 'Sam');
  expect([closeDen.mock.calls.length, state().tabletOpen]).toEqual([0, false]);
});

test('phones have no 3D rooms to visit', async () => {
  // The stub must be set before the modules are loaded again, so that they already see a phone
  // when they load.
  vi.stubGlobal('navigator', { userAgent: 'Android', platform: '', maxTouchPoints: 5 });
  await openPage();
  await useDenVisit.getState().visit('sam', 'Sam');
  expect(visited()).toBeUndefined();
});
