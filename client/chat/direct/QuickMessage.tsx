import { ArrowUp } from 'lucide-react';
import { useRef, useState } from 'react';
import { NO_LATE_NOTICE, useAction } from '#core/actions/useAction.ts';
import { createLatestCheck, createQueue, wait } from '#core/async.ts';
import { openDm } from '#core/messages/conversations.ts';
import { getDirectConversation } from '#core/messages/directConversation.ts';
import { openDmWith } from '#core/navigation/goTo.ts';
import type { SlotProps } from '#core/navigation/screens.ts';
import { trackLocation } from '#core/navigation/trackLocation.ts';
import { showToast } from '#core/notifications/toastMessage.ts';
import { useSendField } from '#parts/forms/useSendField.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { isTypingOutside } from '#ui/layers/focus/isTypingOutside.ts';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { continueInDraft } from '../drafts/field.ts';
import { sendSeparately } from '../drafts/sendDraft.ts';
import { canChangeText, markComposing } from '../writing/composing.ts';

const MAX_LENGTH = 4_000;

/**
 * Sends messages to someone from their profile card. If the card is still open when all are sent, the conversation opens
 * and the user can continue typing there.
 */
export default function QuickMessage({ person: { id, displayName }, onSent }: SlotProps['quickMessage']) {
  const form = useRef<HTMLFormElement>(null);
  const [enqueue] = useState(createQueue);
  const [start] = useState(createLatestCheck);
  const { outcome, isMounted, run } = useAction();
  const line = useSendField(
    `message to ${id}`,
    { text: '' },
    {
      run,
      press: () => ({ actionName: NO_LATE_NOTICE, errorText: 'Could not open the conversation.' }),
      async send({ text }) {
        const isStillHere = trackLocation('profileCard');
        const isLast = start();
        const conversationId = await enqueue(async () => {
          const opened = await openDm(id).catch(failure => {
            const title = `Your message to ${displayName} was not sent`;
            if (!isMounted()) showToast({ title, text: 'Open their profile card to send it again.' });
            throw failure;
          });
          await sendSeparately(getDirectConversation(opened), { text: text.trim() });
          return opened;
        });
        // Wait while an input method is composing, because opening the conversation would cut the word in two.
        while (!(await canChangeText())) await wait(0);
        if (!isLast() || !isStillHere() || !isMounted() || isTypingOutside(form.current)) return;
        continueInDraft(conversationId, line.take());
        void openDmWith(id);
        onSent();
      },
      isKept: true,
    },
  );
  return (
    <form ref={form} onSubmit={line.submit}>
      <Field
        enterKeyHint="send"
        value={line.fields.text}
        onChange={event => line.edit({ text: event.target.value })}
        onCompositionStart={markComposing}
        onCompositionEnd={markComposing}
        maxLength={MAX_LENGTH}
        placeholder={`Message @${displayName}`}
        aria-label={`Message ${displayName}`}
        hint={line.quote}
        end={
          <IconButton
            type="submit"
            label={`Send message to ${displayName}`}
            data-tip="Send"
            disabled={line.isEmpty}
          >
            <ArrowUp />
          </IconButton>
        }
      />
      {outcome && <OutcomeLine {...outcome} />}
    </form>
  );
}
