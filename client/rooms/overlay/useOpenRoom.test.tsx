// @vitest-environment happy-dom
import { act, useRef, useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { useRoom } from '#core/navigation/room.ts';
import { click, fill, findField, render, unmount, waitForText } from '#core/testing/screen.ts';
import { useLayer } from '#ui/layers/useLayer.ts';
import { useCall } from '#voice/stores/call.ts';
import type { LoungeScene } from '../scene/loungeScene.ts';
import type { DenInRoom } from './denInRoom.ts';
import { createRoomView, RoomViewContext } from './roomView.ts';
import { useIsRoomCovered } from './useIsRoomCovered.ts';
import { useOpenRoom } from './useOpenRoom.ts';

// Keeps the real module and everything it imports from loading, since these tests are only about
// the focus and the mouse.
vi.mock('./openRoom.ts', () => ({ openRoom: () => ({ close: () => undefined }) }));

const nothing = () => undefined;
const room = { channelId: 'porch', channelName: 'Porch', roomTheme: 'Lounge', userId: 'sam' } as const;

/**
 * Both refs stay empty, so `useRunningRoom` returns before it opens anything. The section becomes
 * inert through the same hook that `useReturnToTyping` uses, which is how that function can find
 * the field in an inert room.
 */
function Room({ den }: { den?: DenInRoom }) {
  const stage = useRef(null);
  const actions = { openMemories: nothing, closeMemories: nothing };
  useOpenRoom(
    { ...room, den, usersById: new Map(), onClose: nothing },
    { stage, tablet: useRef(null), ...actions },
  );
  return (
    <section inert={useIsRoomCovered()}>
      <input aria-label="Say something" enterKeyHint="send" />
    </section>
  );
}

afterEach(() => {
  unmount();
  // Some tests replace `requestAnimationFrame` with a function that never calls back. If that
  // stayed, the last test would wait for its frame forever.
  vi.unstubAllGlobals();
});

test.each([
  ['a call stops ringing', ''],
  ['the tablet closes while a message is being written', '<textarea></textarea>'],
])(
  'returns the focus to the text field in the room when %s, without waiting for the next frame',
  async (_when, tablet) => {
    // No frame ever comes, so the test only passes if the focus returns through the microtask.
    vi.stubGlobal('requestAnimationFrame', nothing);
    render(Room);
    const field = await findField('Say something');
    field.focus();
    useCall.setState({ status: 'incoming' });
    await expect.poll(() => field.closest('[inert]')).not.toBeNull();
    // Browsers remove the focus from inert elements.
    field.blur();
    document.body.insertAdjacentHTML('beforeend', tablet);
    const text = document.querySelector('textarea');
    text?.focus();
    // In the second case, this field takes the focus and then becomes inert, but may still be the
    // active element. `useReturnToTyping` has to treat that like a lost focus. In the first case
    // there is no such field, and these calls do nothing.
    text?.setAttribute('inert', '');
    useCall.setState({ status: 'idle' });
    await expect.poll(() => document.activeElement).toBe(field);
    text?.remove();
  },
);

test('a ringing call does not take the focus from someone who is typing in the room', async () => {
  render(Room);
  const field = await findField('Say something');
  field.focus();
  // This event makes the difference to the tests above: a field that merely has the focus doesn't
  // count as being typed in, so there the call covers the room.
  field.dispatchEvent(new Event('input', { bubbles: true }));
  act(() => useCall.setState({ status: 'incoming' }));
  expect(field.closest('[inert]')).toBeNull();
  // The call store is shared between the tests, so the call has to end here.
  act(() => useCall.setState({ status: 'idle' }));
});

test.each([
  ['turns the view again', false, 1],
  ['stays free for decorating', true, 0],
])('after the user closes the tablet, the mouse %s', async (_does, isDecorating, times) => {
  const resumeMouseLook = vi.fn();
  const view = createRoomView();
  view.setState({ scene: { resumeMouseLook } as Partial<LoungeScene> as LoungeScene });
  render(() => (
    <RoomViewContext value={view}>
      <Room den={{ isDecorating } as DenInRoom} />
    </RoomViewContext>
  ));
  await findField('Say something');
  act(useRoom.getState().openTablet);
  act(useRoom.getState().closeTablet);
  // `useTablet` resumes the mouse in a timeout. Without this wait, the row that expects 0 calls
  // would pass immediately, before an unwanted call could happen.
  await new Promise(done => setTimeout(done));
  await vi.waitFor(() => expect(resumeMouseLook).toHaveBeenCalledTimes(times));
});

function Loader() {
  const panel = useRef(null);
  useLayer(panel, { onClose: nothing, focusFirst: 'button' });
  return (
    <div ref={panel}>
      Opening
      <button type="button">Cancel</button>
    </div>
  );
}

/**
 * Each click moves one step on: 1 shows the loader, 2 shows the loader and the room, 3 only the
 * room, and 4 neither. The loader's button is therefore gone when the room closes, and the focus
 * has to go further back, to the message.
 */
function Visit() {
  const [step, setStep] = useState(0);
  return (
    <>
      <textarea aria-label="Message" />
      <button type="button" onClick={() => setStep(step + 1)}>{`Step ${step + 1}`}</button>
      {(step === 1 || step === 2) && <Loader />}
      {(step === 2 || step === 3) && <Room />}
    </>
  );
}

test('returns the focus to a half-written message after a visit to the den', async () => {
  render(Visit);
  const message = await findField('Message');
  message.focus();
  await click('Step 1');
  await waitForText('Opening');
  await click('Step 2');
  (await findField('Say something')).focus();
  await click('Step 3');
  await click('Step 4');
  await expect.poll(() => document.activeElement).toBe(message);
});

test.each([
  ['', true],
  ['I fell as', false],
])(
  'when a room closes with “%s” in its text field, the conversation behind it gets the focus: %s',
  async (typed, goesOn) => {
    const main = document.body.appendChild(document.createElement('main'));
    const behind = main.appendChild(document.createElement('textarea'));
    behind.setAttribute('enterkeyhint', 'send');
    behind.focus();
    render(Room);
    (await findField('Say something')).focus();
    await fill('Say something', typed);
    unmount();
    // Leaving the room moves the focus in an animation frame, so the check has to wait for one
    // that was requested later.
    await new Promise(requestAnimationFrame);
    expect(document.activeElement).toBe(goesOn ? behind : main);
    main.remove();
  },
);
