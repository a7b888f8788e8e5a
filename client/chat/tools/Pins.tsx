/*
 * Shows a conversation's pinned messages through views that the caller supplies, and has a button
 * that removes a single pin. The list is read from the conversation's state, and the request only
 * reports whether loading worked.
 */
import type { ReactNode } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import type { Conversation, Message } from '#core/messages/conversation.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { useStateOf } from '../conversationContext.ts';

type PinsProps = {
  readonly conversation: Conversation;
  readonly loading: ReactNode;
  readonly empty: ReactNode;
  readonly children: (pinned: readonly Message[]) => ReactNode;
};

/** The pinned messages of a conversation. They are loaded again after a connection loss. */
export function Pins({ conversation, ...views }: PinsProps) {
  const { id, loadPins } = conversation;
  // Null in the state becomes undefined, the one value that the key below checks for.
  const data = useStateOf(conversation, ({ pinned }) => pinned) ?? undefined;
  // The key changes when the pins arrive and again when the state loses them: for the id `a`, from
  // `a true` to `a false` and back.
  const { error, reload } = useLoaded(`${id} ${data === undefined}`, {
    // The answer is replaced by true, because the messages themselves come from the state above.
    load: () => loadPins().then(() => true),
    getErrorText: () => 'Could not load the pinned messages.',
  });
  return <Loaded from={{ data, error, reload }} {...views} />;
}

type UnpinButtonProps = {
  readonly conversation: Conversation;
  readonly messageId: number;
};

export function UnpinButton({ conversation, messageId }: UnpinButtonProps) {
  const { busy, outcome, run } = useAction();
  const unpin = () =>
    run({ errorText: 'Could not unpin the message.' }, () => conversation.pin(messageId, false));
  return (
    <>
      <Button kind="quiet" size="small" busy={busy && 'Unpinning…'} onClick={unpin}>
        Unpin
      </Button>
      {outcome && <OutcomeLine {...outcome} />}
    </>
  );
}
