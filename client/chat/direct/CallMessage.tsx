/*
 * Shows a call as a line in the conversation, with an icon, a sentence and the time. CallMessage
 * gathers the names and decides whether the reader made the call, and CallSentence picks the
 * wording from those props alone. Both use the same test for an answered call, so the icon and the
 * sentence agree.
 */
import { Phone, PhoneMissed } from 'lucide-react';
import type { Message } from '#core/messages/conversation.ts';
import { useAuth } from '#core/session/auth.ts';
import { formatDuration, formatMessageTime } from '#core/text/format.ts';
import { useToday } from '#core/time/useClock.ts';
import { type MessageCard, useConversationAppearance } from '../conversationContext.ts';
import { formatFullTime } from '../message/times.ts';
import styles from './direct.module.css';

type CallSentenceProps = {
  readonly event: Pick<Message, 'systemType' | 'callDurationSeconds'>;
  /** True if the reader made the call. */
  readonly isMine: boolean;
  readonly me: string;
  readonly other: string;
};

/**
 * A call of 0 seconds still counts as answered. Only a duration of null or undefined doesn't.
 */
const isAnswered = ({ systemType, callDurationSeconds }: CallSentenceProps['event']) =>
  systemType === 'call' && callDurationSeconds != null;

export function CallSentence({ event, isMine, me, other }: CallSentenceProps) {
  // The bdi element keeps a name written from right to left from rearranging the words around it.
  const renderName = (name: string) => (
    <b>
      <bdi>{name}</bdi>
    </b>
  );
  const caller = renderName(isMine ? me : other);
  const them = renderName(other);
  // The fallback of 0 is never displayed, because the duration is only used for answered calls.
  const lasted = formatDuration(event.callDurationSeconds ?? 0);
  if (isAnswered(event))
    return (
      <span>
        {caller} started a call that lasted {lasted}.
      </span>
    );
  if (event.systemType === 'call-declined') return <span>Call from {caller} was declined.</span>;
  // Any type other than declined or busy ends here, including a 'call' without a duration, and
  // reads as unanswered or missed.
  if (event.systemType !== 'call-busy') {
    return isMine ? (
      <span>Your call to {them} was not answered.</span>
    ) : (
      <span>You missed a call from {them}.</span>
    );
  }
  return isMine ? (
    <span>{them} was already in another call.</span>
  ) : (
    <span>You were already in another call when {them} called.</span>
  );
}

export const CallMessage: MessageCard = ({ message }) => {
  const { id, authorId, createdAt } = message;
  const other = useConversationAppearance().name;
  // Without a user, isMine is false and the call reads as one from the other person.
  const user = useAuth(state => state.user);
  const today = useToday();
  const isMissed = !isAnswered(message);
  const Icon = isMissed ? PhoneMissed : Phone;
  return (
    <article className={styles.call} data-missed={isMissed || undefined} data-mid={id} tabIndex={-1}>
      <Icon className="icon-small" aria-hidden="true" />
      <p>
        <CallSentence
          event={message}
          isMine={user?.id === authorId}
          me={user?.displayName ?? 'You'}
          other={other}
        />{' '}
        <time dateTime={createdAt} title={formatFullTime(createdAt)}>
          {formatMessageTime(createdAt, today)}
        </time>
      </p>
    </article>
  );
};
