/*
 * Chooses what stands below a direct conversation: the shared composer, or a notice with an
 * unblock button if the user has blocked the other person. The composer is extended through props
 * with a buzz button and a key handler. That handler reads the draft and the messages when a key
 * is pressed instead of following them, so typing doesn't render this component.
 */
import { BellRing } from 'lucide-react';
import { type KeyboardEvent, memo } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import { useAction } from '#core/actions/useAction.ts';
import { unblock as unblockPerson, useIsBlocked } from '#core/people/blocks.ts';
import { useBuzz } from '#core/people/buzz.ts';
import { useAuth } from '#core/session/auth.ts';
import { sounds } from '#core/sounds/sounds.ts';
import { useTemporary } from '#core/time/useTemporary.ts';
import { Button } from '#ui/controls/Button.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { showChatFailure } from '../chatNotices.ts';
import type { ComposerProps } from '../composerProps.ts';
import { useConversation } from '../conversationContext.ts';
import styles from '../direct/direct.module.css';
import { getDraft } from '../drafts/drafts.ts';
import { replyInDraft } from '../drafts/field.ts';
import { startEdit } from '../drafts/openEdits.ts';
import { lastOwnMessage } from '../message/messageActions.ts';
import { Composer } from './Composer.tsx';

/** Time until the user can buzz again. */
const COOLING_MS = 3_000;

export const DmComposer = memo(function DmComposer(props: ComposerProps) {
  const userId = useAuth(({ user }) => user?.id);
  const other = [...props.people.values()].find(({ id }) => id !== userId);
  // The hook comes first in the condition, so that it runs in each render, as React requires. If
  // `people` has nobody else, `other` is undefined and the composer is shown.
  return useIsBlocked(other?.id) && other ? <BlockedNotice person={other} /> : <OpenComposer {...props} />;
});

function OpenComposer(props: ComposerProps) {
  const conversation = useConversation();
  const { id, state } = conversation;
  const [isCooling = false, setCooling] = useTemporary<boolean>(COOLING_MS);

  const buzz = () => {
    // The pause starts with the press, not with the response, so a buzz that failed also has to
    // wait the 3 seconds.
    setCooling(true);
    sounds.buzz();
    useBuzz
      .getState()
      .send(id)
      .catch(failure => showChatFailure(conversation, 'Could not send the buzz.', failure));
  };
  // Returning true tells the composer that the key is used up: it then prevents the key's default
  // effect and doesn't send.
  const onKey = ({ key }: KeyboardEvent) => {
    const { text, replyTo, outbox } = getDraft(id);
    if (key === 'Escape' && replyTo) {
      replyInDraft(id, null);
      return true;
    }
    // While a message is still being sent, the Up key does nothing. Otherwise it would edit the message before that one.
    if (key !== 'ArrowUp' || text || outbox.length > 0) return false;
    const message = lastOwnMessage(state().messages, useAuth.getState().user?.id);
    if (message) startEdit(id, message);
    // Without a message to edit, the Up key is left to the browser.
    return message !== undefined;
  };
  return (
    <Composer
      {...props}
      extraAction={{
        label: 'Buzz — get their attention',
        icon: <BellRing />,
        disabled: isCooling,
        run: buzz,
      }}
      onKey={onKey}
    />
  );
}

/** Shown instead of the composer if the user has blocked the other person. */
function BlockedNotice({ person }: { readonly person: Pick<PublicUser, 'id' | 'displayName'> }) {
  const { busy, outcome, run } = useAction();
  const unblock = () => run({ errorText: 'Could not unblock them.' }, () => unblockPerson(person.id));
  return (
    <div className={styles.blocked}>
      <div className="grow">
        <p>
          You blocked {person.displayName}. You can read your old messages, but neither of you can send new
          ones or call.
        </p>
        {outcome && <OutcomeLine {...outcome} />}
      </div>
      <Button kind="warm" busy={busy && 'Unblocking…'} onClick={unblock}>
        Unblock
      </Button>
    </div>
  );
}
