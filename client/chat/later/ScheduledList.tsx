import { ChevronDown, ChevronUp, Clock } from 'lucide-react';
import { type KeyboardEvent, useState } from 'react';
import type { ScheduledMessage } from '#contract/people/account.ts';
import { ignoreFailure } from '#core/async.ts';
import { errorText } from '#core/errorText.ts';
import { api } from '#core/requests/api.ts';
import { cutText } from '#rules/cutText.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { useConversation } from '../conversationContext.ts';
import styles from './later.module.css';
import { refreshScheduled } from './scheduled.ts';
import { scheduleTimeLabel } from './scheduleTimes.ts';

/** More than these are shown when asked for. */
const MOST_SHOWN = 2;
const LONGEST_TEXT = 4_000;

/** The messages that wait to be sent in the conversation around it. */
export default function ScheduledList({ items }: { readonly items: readonly ScheduledMessage[] }) {
  const conversation = useConversation();
  const [isOpen, setOpen] = useState(false);
  const hasToggle = items.length > MOST_SHOWN;
  const Arrow = isOpen ? ChevronUp : ChevronDown;
  return (
    <>
      {hasToggle && (
        <button
          type="button"
          className={`${styles.line} ${styles.all}`}
          aria-expanded={isOpen}
          onClick={() => setOpen(!isOpen)}
        >
          <Clock className="icon-small" />
          <span className="grow">
            {items.length} scheduled messages · {isOpen ? 'Hide' : 'Show'}
          </span>
          <Arrow className="icon-small" />
        </button>
      )}
      {(isOpen || !hasToggle) &&
        items.map(item => (
          <ScheduledPill key={item.id} item={item} onChanged={() => refreshScheduled(conversation)} />
        ))}
    </>
  );
}

type ScheduledPillProps = {
  readonly item: ScheduledMessage;
  onChanged(): void;
};

function ScheduledPill({ item: { id, content, sendAt }, onChanged }: ScheduledPillProps) {
  /** Null while it is not being changed. */
  const [text, setText] = useState<string | null>(null);
  const [error, setError] = useState('');
  const time = scheduleTimeLabel(sendAt);
  const start = cutText(content, 40);

  const leave = () => {
    setText(null);
    setError('');
  };
  const save = async () => {
    const changed = text?.trim();
    if (!changed) {
      setError('Write something, or cancel the message.');
      return;
    }
    try {
      await api.editScheduled(id, changed);
      leave();
      onChanged();
    } catch (failure) {
      setError(errorText(failure, 'Could not save the change. Try again.'));
    }
  };
  const withdraw = () =>
    ignoreFailure(api.unschedule(id), 'a message that is still there stays in the list').then(onChanged);
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault();
    if (event.key === 'Enter') void save();
    else leave();
  };
  return (
    <div className={styles.line}>
      {text === null ? (
        <>
          <Clock className="icon-small" />
          <span className="grow truncate" title={content}>
            Scheduled for {time}: “{content}”
          </span>
          <Button
            kind="quiet"
            size="small"
            aria-label={`Edit scheduled message: ${start}`}
            onClick={() => setText(content)}
          >
            Edit
          </Button>
        </>
      ) : (
        <>
          <Field
            autoFocus
            className="grow"
            size="small"
            icon={<Clock className="icon-small" />}
            aria-label={`Edit scheduled message for ${time}`}
            maxLength={LONGEST_TEXT}
            error={error}
            value={text}
            onChange={({ currentTarget }) => setText(currentTarget.value)}
            onKeyDown={onKeyDown}
          />
          <Button kind="quiet" size="small" onClick={save}>
            Save
          </Button>
        </>
      )}
      <Button kind="quiet" size="small" aria-label={`Cancel scheduled message: ${start}`} onClick={withdraw}>
        Cancel
      </Button>
    </div>
  );
}
