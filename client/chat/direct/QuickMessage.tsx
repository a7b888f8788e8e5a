import { ArrowUp } from 'lucide-react';
import type { FormEvent } from 'react';
import { create } from 'zustand';
import { TOLD_HERE_ONLY, useAction } from '#core/asking/useAction.ts';
import { openDm } from '#core/messages/conversations.ts';
import { directConversation } from '#core/messages/directConversation.ts';
import { openDmWith } from '#core/navigation/goTo.ts';
import type { SlotProps } from '#core/navigation/screens.ts';
import { noteWhereabouts } from '#core/navigation/whereabouts.ts';
import { tellNews } from '#core/notifications/news.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { sendBeside } from '../drafts/sendDraft.ts';

const MAX_LENGTH = 4_000;

/** What is half written to people, by their ids: cards close easily. */
const useTyped = create<Readonly<Record<string, string>>>()(() => ({}));

/** A line to somebody from their card. Who is still there when it has been sent finds themselves in the conversation. */
export default function QuickMessage({ person: { id, displayName }, onSent }: SlotProps['quickMessage']) {
  const typed = useTyped(all => all[id] ?? '');
  const { busy, outcome, run } = useAction();
  const text = isBlank(typed) ? '' : typed.trim();

  const send = async () => {
    const isStillHere = noteWhereabouts('profileCard');
    // At once: the card may be opened again meanwhile, for something else.
    useTyped.setState({ [id]: '' });
    const conversationId = await openDm(id).catch(failure => {
      useTyped.setState(all => ({ [id]: [text, all[id]].filter(Boolean).join(' ') }));
      if (!isStillHere()) {
        const title = `Your message to ${displayName} was not sent`;
        tellNews({ title, text: 'It waits on their profile card.' });
      }
      throw failure;
    });
    await sendBeside(directConversation(conversationId), { text });
    if (!isStillHere()) return;
    void openDmWith(id);
    onSent();
  };
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (text) void run({ deed: TOLD_HERE_ONLY, otherwise: 'Could not open the conversation.' }, send);
  };
  return (
    <form onSubmit={submit}>
      <Field
        value={typed}
        onChange={event => useTyped.setState({ [id]: event.target.value })}
        maxLength={MAX_LENGTH}
        placeholder={`Message @${displayName}`}
        aria-label={`Message ${displayName}`}
        disabled={busy}
        end={
          <IconButton
            type="submit"
            label={`Send message to ${displayName}`}
            data-tip="Send"
            disabled={busy || !text}
          >
            <ArrowUp />
          </IconButton>
        }
      />
      {outcome && <OutcomeLine {...outcome} />}
    </form>
  );
}
