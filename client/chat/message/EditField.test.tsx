// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import { Failure, UNREACHABLE_TEXT } from '#core/requests/failure.ts';
import { fill, findField, render, unmount, waitForText } from '#core/testing/screen.ts';
import { getChannelAppearance } from '../ChannelChat.tsx';
import { ConversationContext } from '../conversationContext.ts';
import { useDrafts } from '../drafts/drafts.ts';
import { writeDraft } from '../drafts/field.ts';
import { startEdit } from '../drafts/openEdits.ts';
import { EditField } from './EditField.tsx';

/**
 * The tests start edits and write drafts under the same `sofa` key, which is how the field finds
 * them.
 */
const SOFA = {
  conversation: getChannelConversation('sofa'),
  appearance: getChannelAppearance({ name: 'the-sofa', backgroundUrl: null }),
};

const onLeave = vi.fn();
/**
 * Removes the field as soon as the draft has no edit. `Closed` gives the tests a text to wait for.
 */
const Row = () => (useDrafts(drafts => drafts.sofa?.edit) ? <EditField onLeave={onLeave} /> : 'Closed');
const open = () =>
  render(() => (
    <ConversationContext value={SOFA}>
      <Row />
    </ConversationContext>
  ));
/**
 * The event has to bubble to reach React's listener at the root. Its `detail` is 0 by default,
 * which `EditField` takes as a sign of the keyboard.
 */
const save = (field: Element) =>
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));

test('an edit that cannot be saved stays open with the reason, and closes once it is saved', async () => {
  // Rejects the first call only. After that the mock returns undefined, so the second save
  // succeeds.
  const edit = vi.fn().mockRejectedValueOnce(new Failure('unsent', UNREACHABLE_TEXT));
  useChat.setState({ edit });
  startEdit('sofa', { id: 2, content: 'tea' });
  open();
  await fill('Edit message', 'tea at five');
  const field = await findField('Edit message');
  expect(document.activeElement).toBe(field);
  save(field);
  await waitForText(UNREACHABLE_TEXT);
  expect(field).toMatchObject({ value: 'tea at five' });
  save(field);
  await waitForText('Closed');
  expect(edit).toHaveBeenLastCalledWith(2, 'tea at five');
  // A field left in the document could be found by the next test.
  unmount();
});

/**
 * A constructed click has a `detail` of 0 unless it is set, and `EditField` would then treat it
 * like Enter.
 */
const clickSave = () =>
  [...document.querySelectorAll('button')]
    .find(({ textContent }) => textContent === 'enter to save')
    ?.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));

test.each([
  [
    'after Enter, the focus does not move to a half-written message, which a second Enter would send',
    save,
    0,
  ],
  ['after a click on "enter to save", the focus moves to a half-written message', clickSave, 1],
])('%s', async (_what, finish, times) => {
  useChat.setState({ edit: async () => undefined });
  // The mock is shared, and the saves of earlier tests have already called it.
  onLeave.mockClear();
  // Without a draft, Enter would call `onLeave` as well, and the two cases would not differ.
  writeDraft('sofa', 'And who');
  startEdit('sofa', { id: 2, content: 'tea' });
  open();
  finish(await findField('Edit message'));
  await waitForText('Closed');
  expect(onLeave).toHaveBeenCalledTimes(times);
  unmount();
});
