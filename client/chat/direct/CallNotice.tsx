/*
 * Renders the outcome of a call as an icon, a sentence and a time. The sentence depends on two
 * things: how the call ended, and whether the reader or the other person made it.
 */
import { Phone, PhoneMissed } from 'lucide-react';
import type { ReactNode } from 'react';
import { formatDuration, formatMessageTime } from '#core/format.ts';
import { useAuth } from '#core/session/auth.ts';
import type { MessageCard } from '../conversationContext.ts';
import { useLook } from '../conversationContext.ts';
import { fullTime } from '../message/times.ts';
import styles from './direct.module.css';

/** What became of a call. */
export const CallNotice: MessageCard = ({ message }) => {
  const { id, authorId, systemType, callDurationSeconds: duration, createdAt } = message;
  const other = useLook().name;
  const user = useAuth(state => state.user);
  const isMine = user?.id === authorId;
  // If isMine is true there is a user, so displayName can be read without another check.
  const caller = <b>{isMine ? (user.displayName ?? 'You') : other}</b>;
  // Compares with null instead of testing for truth, so that a call of 0 seconds is still
  // answered.
  const isAnswered = systemType === 'call' && duration != null;
  const Icon = isAnswered ? Phone : PhoneMissed;
  // The checks run from specific to general: answered, declined, busy. What is left, such as a
  // 'call' without a duration, is shown as unanswered or missed.
  const sentence = (): ReactNode => {
    if (isAnswered) {
      return (
        <>
          {caller} started a call that lasted {formatDuration(duration)}.
        </>
      );
    }
    if (systemType === 'call-declined') return <>Call from {caller} was declined.</>;
    if (systemType === 'call-busy') {
      return isMine ? (
        <>
          <b>{other}</b> was already in another call.
        </>
      ) : (
        <>
          You were already in another call when <b>{other}</b> called.
        </>
      );
    }
    return isMine ? (
      <>
        Your call to <b>{other}</b> was not answered.
      </>
    ) : (
      <>
        You missed a call from <b>{other}</b>.
      </>
    );
  };
  return (
    <article className={styles.call} data-missed={!isAnswered || undefined} data-mid={id} tabIndex={-1}>
      <Icon className="s" aria-hidden="true" />
      <span>{sentence()}</span>
      <time dateTime={createdAt} title={fullTime(createdAt)}>
        {formatMessageTime(createdAt)}
      </time>
    </article>
  );
};
