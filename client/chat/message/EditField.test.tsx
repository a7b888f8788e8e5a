// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import { Failure, UNREACHABLE_TEXT } from '#core/requests/failure.ts';
import { fill, findField, render, unmount, waitForText } from '#core/testing/screen.ts';
import { getChannelAppearance } from '../ChannelChat.tsx';
import { ConversationContext } from '../conversationContext.ts';
import { useDrafts } from '../drafts/drafts.ts';
import { startEdit } from '../drafts/openEdits.ts';
import { EditField } from './EditField.tsx';

const SOFA = {
  conversation: getChannelConversation('sofa'),
  appearance: getChannelAppearance({ name: 'the-sofa', backgroundUrl: null }),
};

const Row = () =>
  useDrafts(drafts => drafts.sofa?.edit) ? <EditField onLeave={() => undefined} /> : 'Closed';

test('an edit that cannot be saved stays open with the reason, and closes once it is saved', async () => {
  const edit = vi.fn().mockRejectedValueOnce(new Failure('unsent', UNREACHABLE_TEXT));
  useChat.setState({ edit });
  startEdit('sofa', { id: 2, content: 'tea' });
  render(() => (
    <ConversationContext value={SOFA}>
      <Row />
    </ConversationContext>
  ));
  await fill('Edit message', 'tea at five');
  const field = await findField('Edit message');
  expect(document.activeElement).toBe(field);
  const save = () => field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  save();
  await waitForText(UNREACHABLE_TEXT);
  expect(field).toMatchObject({ value: 'tea at five' });
  save();
  await waitForText('Closed');
  expect(edit).toHaveBeenLastCalledWith(2, 'tea at five');
  unmount();
});
