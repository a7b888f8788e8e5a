// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import type { Poll } from '#contract/chat/messages.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import { Failure } from '#core/requests/failure.ts';
import { getChannelAppearance } from '../ChannelChat.tsx';
import { ConversationContext } from '../conversationContext.ts';
import PollBlock from './PollBlock.tsx';

/**
 * Open to additions and without a closing time. The reader in the test is "sam" and not the
 * creator, so Edit and End poll aren't shown.
 */
const POLL: Poll = {
  id: 'supper',
  question: 'Supper?',
  options: [{ id: 'soup', text: 'Soup', voterIds: [] }],
  totalVotes: 0,
  closesAt: null,
  closed: false,
  allowAdd: true,
  creatorId: 'maya',
};

// Covers one refused attempt, then a successful one during which the button is pressed again.
test('an option that the server refuses stays in its field, with the reason', async () => {
  // Tells React that updates are wrapped in `act`; otherwise it warns about them.
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  // Holds a single refusal, which `pop` takes out, so only the first request fails.
  const refusals = ['This poll has enough options.'];
  const taken: string[] = [];
  let answer: () => void = () => undefined;
  useChat.setState({
    connected: true,
    async addPollOption(_, text) {
      const refusal = refusals.pop();
      if (refusal) throw new Failure('refused', refusal);
      taken.push(text);
      // Keeps the accepted request pending until the test calls `answer`, which leaves time for a
      // second press.
      await new Promise<void>(resolve => {
        answer = resolve;
      });
    },
  });
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  const appearance = getChannelAppearance({ name: 'the-sofa', backgroundUrl: null });
  await act(() =>
    root.render(
      <ConversationContext value={{ conversation: getChannelConversation('sofa'), appearance }}>
        <PollBlock poll={POLL} people={new Map()} readerId="sam" />
      </ConversationContext>,
    ),
  );
  const field = () => document.querySelector('input');
  // Finds "Add option" while the field is closed and "Add" once it is open, since each contains
  // the same word.
  const addButton = () =>
    [...document.querySelectorAll('button')].find(button => /Add/.test(button.textContent));
  await act(() => addButton()?.click());
  const write = (text: string) =>
    act(() => {
      // Use the prototype's setter, because React replaces the field's own setter and would not notice the change.
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field(), text);
      // The event must bubble, because React listens at the root and not on the field.
      field()?.dispatchEvent(new Event('input', { bubbles: true }));
    });
  await write('Cake');
  await act(async () => addButton()?.click());
  expect([field()?.value, document.querySelector('[role=alert]')?.textContent]).toEqual([
    'Cake',
    'This poll has enough options.',
  ]);
  // The text is still in the field, so this press sends "Cake" again and is accepted.
  await act(async () => addButton()?.click());
  // A second press does not add the option again.
  await act(async () => addButton()?.click());
  await act(async () => answer());
  // The field has closed after the answer, and "Cake" was recorded once despite two presses.
  expect([field(), taken]).toEqual([null, ['Cake']]);
  act(() => root.unmount());
});
