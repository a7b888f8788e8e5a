import { Check, Plus } from 'lucide-react';
import { type KeyboardEvent, useEffect, useId, useState } from 'react';
import type { Poll, PollOption } from '#contract/chat/messages.ts';
import { useAction } from '#core/actions/useAction.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { repeatWhileVisible } from '#core/page/repeatWhileVisible.ts';
import { formatCount } from '#core/text/format.ts';
import { getServerTime } from '#core/time/serverTime.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { useSendField } from '#parts/forms/useSendField.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { getWordInitials } from '#ui/people/initials.ts';
import { useConversation } from '../conversationContext.ts';
import type { People } from '../people.ts';
import { changeReliably } from '../reliableChange.ts';
import { getVoteShare, getWinners, isEnded, MAX_OPTION_LENGTH, pollStatusText } from './pollRules.ts';
import styles from './polls.module.css';
import { setVote } from './setVote.ts';

const EditPoll = lazyComponent(() => import('./EditPoll.tsx'));

const TICK_MS = 30_000;
const MAX_FACES = 5;

/** Returns the server's time, updated while `matters` is true. */
function useNow(matters: boolean): number {
  const [now, setNow] = useState(getServerTime);
  useEffect(() => {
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
  const now = useNow(!poll.closed && poll.closesAt !== null);
  const [isEditing, setEditing] = useState(false);
  const ended = isEnded(poll, now);
  const winners = ended ? getWinners(poll) : [];
  const mine = poll.options.find(({ voterIds }) => voterIds.includes(readerId));
  const isCreator = !ended && poll.creatorId === readerId;
  const vote = (option: PollOption) =>
    changeReliably(conversation, {
      key: `vote ${option.id}`,
      actionName: 'Saving your vote',
      promise: `Your vote will be ${option === mine ? 'removed' : 'counted'}`,
      run: () =>
        setVote(conversation, poll, { optionId: option.id, voterId: readerId, isWanted: option !== mine }),
    });
  const end = () =>
    changeReliably(conversation, {
      key: `end ${poll.id}`,
      actionName: 'Ending your poll',
      promise: 'The poll will end',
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
          isMine={option === mine}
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
  const conversation = useConversation();
  const [isOpen, setOpen] = useState(false);
  const { error, run } = useAction();
  const { fields, isEmpty, edit, quote, submit } = useSendField(
    // A unique key, because the same poll may also be on screen in a thread.
    useId(),
    { text: '' },
    {
      run,
      press: ({ text }) => ({ actionName: `Adding the option “${text.trim()}”` }),
      send: ({ text }) => conversation.polls.addOption(pollId, text.trim()),
    },
  );
  // A failed option returns to the field, even if the user has closed it in the meantime.
  if (!isOpen && isEmpty && !quote) {
    return (
      <Button kind="quiet" size="small" onClick={() => setOpen(true)}>
        <Plus className="icon-small" /> Add option
      </Button>
    );
  }
  const add = () => {
    setOpen(false);
    void submit();
  };
  const close = () => {
    edit({ text: '' });
    setOpen(false);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault();
    event.stopPropagation();
    if (event.key === 'Enter') add();
    else close();
  };
  return (
    <span className={styles.adding}>
      <Field
        autoFocus={isOpen}
        size="small"
        aria-label="New option"
        placeholder="Add an option…"
        maxLength={MAX_OPTION_LENGTH}
        value={fields.text}
        // The field shows an error instead of the hint, so the error includes the hint.
        error={
          quote && error ? (
            <>
              {error} {quote}
            </>
          ) : (
            error
          )
        }
        hint={quote}
        onChange={({ currentTarget }) => edit({ text: currentTarget.value })}
        onKeyDown={onKeyDown}
        onFocus={() => setOpen(true)}
        onBlur={() => isEmpty && setOpen(false)}
      />
      <Button size="small" onMouseDown={keepFocus} onClick={add}>
        Add
      </Button>
    </span>
  );
}
