// @vitest-environment happy-dom
import { act, useRef } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test } from 'vitest';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import { getChannelAppearance } from '../ChannelChat.tsx';
import { Composer } from '../composer/Composer.tsx';
import type { ComposerHandle } from '../composerProps.ts';
import { ConversationContext, useConversationState } from '../conversationContext.ts';
import { openDraft } from '../drafts/drafts.ts';
import { writeDraft } from '../drafts/field.ts';
import { setEdit, startEdit, watchEdits } from '../drafts/openEdits.ts';
import { EditField } from './EditField.tsx';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const SOFA = {
  conversation: getChannelConversation('sofa'),
  appearance: getChannelAppearance({ name: 'the-sofa', backgroundUrl: null }),
};
const cake = { id: 1, content: 'cake' } as ChannelMessage;
const tea = { id: 2, content: 'tea' } as ChannelMessage;

function Chat() {
  const composer = useRef<ComposerHandle>(null);
  const isThere = useConversationState(({ messages }) => messages.some(({ id }) => id === tea.id));
  return (
    <>
      {isThere && <EditField onLeave={() => composer.current?.focus()} />}
      <Composer ref={composer} people={new Map()} onSend={() => undefined} />
    </>
  );
}

test.each([
  ['the text and the focus move to the composer', '', 'tea at five'],
  ['the focus does not move to a half-written message', 'And who', undefined],
])('when a message is deleted while its author is editing it, %s', async (_, halfWritten, writesOnIn) => {
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  onTestFinished(watchEdits());
  onTestFinished(() => act(() => root.unmount()));
  useChat.setState({ connected: true, isCurrent: () => true, messages: { sofa: [cake, tea] } });
  openDraft({ kind: 'channel', id: 'sofa' });
  writeDraft('sofa', halfWritten);
  startEdit('sofa', tea);
  await act(async () =>
    root.render(
      <ConversationContext value={SOFA}>
        <Chat />
      </ConversationContext>,
    ),
  );
  await act(async () =>
    setEdit('sofa', { messageId: tea.id, original: tea.content, text: 'tea at five', isActive: true }),
  );
  await act(async () => useChat.setState({ messages: { sofa: [cake] } }));
  expect(document.querySelector<HTMLTextAreaElement>('textarea:focus')?.value).toBe(writesOnIn);
});
