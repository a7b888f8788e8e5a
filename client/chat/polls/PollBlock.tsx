/*
 * Shows a poll in a conversation, with its options, votes and the actions open to the reader.
 * Whether it has ended is worked out from the poll and a ticking server time, and that decides if
 * options can be pressed, which ones are winners and whether the footer offers changes. Votes and
 * ending go through `runMessageAction`, while a new option has its own field, which shows its own
 * errors. No vote is kept in local state: what is shown comes from the `poll` prop.
 */
import { Check, Plus } from 'lucide-react';
import { type KeyboardEvent, useEffect, useState } from 'react';
import type { Poll, PollOption } from '#contract/chat/messages.ts';
import { useAction } from '#core/actions/useAction.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { repeatWhileVisible } from '#core/page/repeatWhileVisible.ts';
import { formatCount } from '#core/text/format.ts';
import { getServerTime } from '#core/time/serverTime.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { getWordInitials } from '#ui/people/initials.ts';
import { runMessageAction } from '../chatNotices.ts';
import { useConversation } from '../conversationContext.ts';
import type { People } from '../people.ts';
import { getVoteShare, getWinners, isEnded, MAX_OPTION_LENGTH, pollStatusText } from './pollRules.ts';
import styles from './polls.module.css';

/**
 * The edit form is loaded separately, because few readers of a poll ever need it.
 */
const EditPoll = lazyComponent(() => import('./EditPoll.tsx'));

const TICK_MS = 30_000;
const MAX_FACES = 5;

/** Returns the server's time, updated while `matters` is true. */
function useNow(matters: boolean): number {
  // The function itself is passed, so React calls it for the first render only.
  const [now, setNow] = useState(getServerTime);
  useEffect(() => {
    // The returned value is the effect's cleanup, which ends the repetition when `matters` turns
    // false or the block is removed.
    if (matters) return repeatWhileVisible(TICK_MS, () => setNow(getServerTime()));
  }, [matters]);
  return now;
}

type PollBlockProps = {
  readonly poll: Poll;
  readonly people: People;
  readonly readerId: string;
};

export default function PollBlock({ poll, people, readerId }: PollBlockProps) {
  const conversation = useConversation();
  const { polls } = conversation;
  // Only an open poll with a closing time can end by the clock, so other polls don't need the
  // timer.
  const now = useNow(!poll.closed && poll.closesAt !== null);
  const [isEditing, setEditing] = useState(false);
  const ended = isEnded(poll, now);
  // Winners stay empty while people can still vote, so no crown appears early.
  const winners = ended ? getWinners(poll) : [];
  // Undefined if the reader hasn't voted. Options are compared with it by identity below, so at
  // most one is marked as the reader's, even if several list them.
  const ownVote = poll.options.find(({ voterIds }) => voterIds.includes(readerId));
  // False once the poll has ended, even for its creator, which hides both Edit and End poll.
  const isCreator = !ended && poll.creatorId === readerId;
  // The same call is sent for a new vote and for pressing one's own option again.
  const vote = (option: PollOption) =>
    runMessageAction(conversation, {
      key: `vote ${option.id}`,
      errorText: 'Could not save your vote.',
      run: () => polls.vote(poll.id, option.id),
    });
  const end = () =>
    runMessageAction(conversation, {
      key: `end ${poll.id}`,
      errorText: 'Could not end the poll.',
      run: () => polls.end(poll.id),
    });
  return (
    <section className={`card ${styles.poll}`} aria-label={`Poll: ${poll.question}`}>
      <header>
        <h4>{poll.question}</h4>
        <small className={`chip ${styles.status}`}>{pollStatusText(poll, ended, now)}</small>
      </header>
      {poll.options.map(option => (
        <Option
          key={option.id}
          option={option}
          share={getVoteShare(option, poll)}
          isMine={option === ownVote}
          isWinner={winners.includes(option)}
          people={people}
          onVote={ended ? undefined : () => vote(option)}
        />
      ))}
      <footer>
        <span className="grow">{formatCount(poll.totalVotes, 'vote')}</span>
        {!ended && poll.allowAdd && <NewOption pollId={poll.id} />}
        {isCreator && polls.edit && (
          <Button kind="quiet" size="small" onClick={() => setEditing(true)}>
            Edit
          </Button>
        )}
        {isCreator && (
          <Button kind="quiet" size="small" className={styles.end} onClick={end}>
            End poll
          </Button>
        )}
      </footer>
      {isEditing && polls.edit && (
        <EditPoll poll={poll} onSave={polls.edit} onClose={() => setEditing(false)} />
      )}
    </section>
  );
}

type OptionProps = {
  readonly option: PollOption;
  readonly share: number;
  readonly isMine: boolean;
  readonly isWinner: boolean;
  readonly people: People;
  /** Undefined once the poll has ended. */
  readonly onVote: (() => void) | undefined;
};

/**
 * The share is passed to the style sheet as a percentage, and the button is disabled without
 * `onVote`, so an ended poll still shows its results but has no tip and takes no presses.
 */
function Option({ option, share, isMine, isWinner, people, onVote }: OptionProps) {
  const { text, voterIds } = option;
  const tip = isMine ? 'Click to remove your vote' : 'Vote';
  return (
    <button
      type="button"
      className={styles.option}
      style={{ '--share': `${share}%` }}
      aria-pressed={isMine}
      data-tip={onVote && tip}
      disabled={!onVote}
      onClick={onVote}
    >
      {isMine && <Check className="icon-small" />}
      <span className={styles.text}>{text}</span>
      {isWinner && (
        <span role="img" aria-label="Winning option" title="Winning option">
          👑
        </span>
      )}
      <span className={styles.votes}>
        {voterIds.length > 0 && (
          <span className="faces">
            {voterIds.slice(0, MAX_FACES).map(id => {
              // A voter may be absent from `people`. The title then falls back to "Member". At
              // most five faces are drawn: with 8 voters, "+3" follows them.
              const person = people.get(id);
              const face = getAvatarProps(person);
              const title = person?.displayName ?? 'Member';
              return <Avatar key={id} {...face} name={getWordInitials(face.name)} title={title} size={20} />;
            })}
          </span>
        )}
        {voterIds.length > MAX_FACES && <small>+{voterIds.length - MAX_FACES}</small>}
        <b>{share}%</b>
        <small>{voterIds.length}</small>
      </span>
    </button>
  );
}

/** A button that becomes a text field while the user is adding an option. */
function NewOption({ pollId }: { readonly pollId: Poll['id'] }) {
  // All hooks must run before the early return for the closed state, or their order would change
  // when the field opens.
  const conversation = useConversation();
  /** Null while the field is closed. */
  const [text, setText] = useState<string | null>(null);
  const { busy, error, setOutcome, run } = useAction();
  if (text === null) {
    return (
      <Button kind="quiet" size="small" onClick={() => setText('')}>
        <Plus className="icon-small" /> Add option
      </Button>
    );
  }
  // Clears the outcome as well, so an old error doesn't reappear when the field is opened again.
  const close = () => {
    setText(null);
    setOutcome(null);
  };
  const option = text.trim();
  const add = async () => {
    // Adding nothing, or only spaces, closes the field without a request.
    if (!option) return close();
    const send = () => conversation.polls.addOption(pollId, option);
    // Closes only after success. After a failure the text stays in the field beside the error,
    // ready for another try.
    if (await run({ errorText: 'Could not add the option.' }, send)) close();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // While an input method is composing, Enter or Escape belongs to it and must not send or
    // discard the option.
    if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault();
    // Keeps the key from handlers of surrounding elements, which could otherwise react to the same
    // Enter or Escape.
    event.stopPropagation();
    if (event.key === 'Enter') void add();
    else close();
  };
  // Leaving the field closes it only while it is blank, so a half-written option isn't lost.
  // During the request it is read-only.
  return (
    <span className={styles.adding}>
      <Field
        autoFocus
        size="small"
        aria-label="New option"
        placeholder="Add an option…"
        maxLength={MAX_OPTION_LENGTH}
        readOnly={busy}
        value={text}
        error={error}
        onChange={({ currentTarget }) => setText(currentTarget.value)}
        onKeyDown={onKeyDown}
        onBlur={() => option || close()}
      />
      <Button size="small" onMouseDown={keepFocus} onClick={add}>
        Add
      </Button>
    </span>
  );
}
