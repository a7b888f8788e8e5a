/*
 * Renders a one-line form that sends a message to a person. Submitting empties the field, opens
 * the direct conversation and hands the text to it, and sending then runs on by itself. Success is
 * reported and the view changes only after that; if the conversation can't be opened, the text
 * returns to the field.
 */
import { ArrowUp } from 'lucide-react';
import { type FormEvent, useRef, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { openDm } from '#core/messages/conversations.ts';
import { getDirectConversation } from '#core/messages/directConversation.ts';
import { openDmWith } from '#core/navigation/goTo.ts';
import type { SlotProps } from '#core/navigation/screens.ts';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { getDraft, joinLines } from '../drafts/drafts.ts';
import { writeDraft } from '../drafts/field.ts';
import { sendSeparately } from '../drafts/sendDraft.ts';

const MAX_LENGTH = 4_000;

/** Sends a message to someone from their profile card. If the card is still open afterwards, the conversation opens. */
export default function QuickMessage({ person: { id, displayName }, onSent }: SlotProps['quickMessage']) {
  const field = useRef<HTMLInputElement>(null);
  const [text, setText] = useState('');
  const { outcome, run } = useAction();
  const send = async (event: FormEvent) => {
    event.preventDefault();
    const sent = text.trim();
    if (!sent) return;
    // Cleared before the request, so that what is typed while it runs counts as the next message.
    setText('');
    const isSent = await run({ errorText: 'Could not open the conversation.' }, async () => {
      const conversationId = await openDm(id);
      // Not awaited: isSent doesn't tell whether the message was posted, only that the steps up to
      // here worked.
      void sendSeparately(getDirectConversation(conversationId), { text: sent });
      // The user may already be typing the next message. They continue in the conversation.
      const next = field.current?.value;
      // Text already in the conversation's draft stays first, and this goes on a new line below
      // it. After an unmount the ref is null, so nothing is written.
      if (next) writeDraft(conversationId, joinLines([getDraft(conversationId).text, next]));
    });
    // The updater reads the field as it is now, not as it was at submit. If “Soup is ready” fails
    // after “Bring” was typed, the field holds “Soup is ready Bring”. With nothing typed, trim
    // drops the trailing space.
    if (!isSent) return setText(now => `${sent} ${now}`.trim());
    onSent();
    void openDmWith(id);
  };
  return (
    <form onSubmit={send}>
      <Field
        ref={field}
        enterKeyHint="send"
        value={text}
        onChange={event => setText(event.target.value)}
        maxLength={MAX_LENGTH}
        placeholder={`Message @${displayName}`}
        aria-label={`Message ${displayName}`}
        end={
          <IconButton
            type="submit"
            label={`Send message to ${displayName}`}
            data-tip="Send"
            disabled={!text.trim()}
          >
            <ArrowUp />
          </IconButton>
        }
      />
      {outcome && <OutcomeLine {...outcome} />}
    </form>
  );
}
