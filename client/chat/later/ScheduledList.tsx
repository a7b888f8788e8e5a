import { ChevronDown, ChevronUp, Clock } from 'lucide-react';
import { type ComponentProps, type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react';
import { EVERY_PRESS, useAction } from '#core/asking/useAction.ts';
import { inTurn } from '#core/async.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { api } from '#core/requests/api.ts';
import { isRefused } from '#core/requests/failure.ts';
import { takeAway } from '#core/requests/takeAway.ts';
import { serverNow } from '#core/time/serverNow.ts';
import { cutText } from '#rules/text/cutText.ts';
import { Button } from '#ui/controls/Button.tsx';
import { TextArea } from '#ui/controls/Field.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { useConversation } from '../conversationContext.ts';
import { getScheduledTarget } from '../drafts/arrivals.ts';
import { getDraft, useDrafts } from '../drafts/drafts.ts';
import { returnText } from '../drafts/outbox.ts';
import { writeAtEnd } from '../writing/edits.ts';
import { useAutoGrow } from '../writing/useAutoGrow.ts';
import styles from './later.module.css';
import { refreshScheduled, type ScheduledItem, setCorrection } from './scheduled.ts';
import { scheduleTimeLabel } from './scheduleTimes.ts';

/** More than these are shown when asked for. */
const MOST_SHOWN = 2;
const LONGEST_TEXT = 4_000;

export type ScheduledListProps = {
  readonly items: readonly ScheduledItem[];
  /** Gives the keyboard to the composer. */
  onWrite(): void;
};

/** The messages that wait to be sent in the conversation around it. */
export default function ScheduledList({ items, onWrite }: ScheduledListProps) {
  const { id } = useConversation();
  // One that is being corrected does not fold away when more are planned.
  const [isOpen, setOpen] = useState(() => getDraft(id).corrections.length > 0);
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
          <ScheduledPill key={item.id} item={item} onEdit={() => setOpen(true)} onWrite={onWrite} />
        ))}
    </>
  );
}

const correctionIn = (chatId: string, messageId: string): string | null =>
  getDraft(chatId).corrections.find(({ id }) => id === messageId)?.text ?? null;

type ScheduledPillProps = Pick<ScheduledListProps, 'onWrite'> & {
  readonly item: ScheduledItem;
  onEdit(): void;
};

function ScheduledPill({ item: { id, content, sendAt }, onEdit, onWrite }: ScheduledPillProps) {
  const conversation = useConversation();
  const refresh = () => refreshScheduled(conversation);
  /** Null while it is not being changed. */
  const text = useDrafts(() => correctionIn(conversation.id, id));
  const [isBegun, setBegun] = useState(false);
  const line = useRef<HTMLDivElement>(null);
  const setText = (next: string | null) =>
    setCorrection(conversation.id, id, next === null ? null : { id, content, sendAt, text: next });
  const { busy, outcome, error, setOutcome, run } = useAction();
  /** Of two corrections shortly after one another, the later one counts. */
  const [inOrder] = useState(inTurn);
  const time = scheduleTimeLabel(sendAt);
  const start = cutText(content, 40);

  const leave = () => {
    if (line.current?.contains(document.activeElement)) onWrite();
    setText(null);
    setOutcome(null);
  };
  const save = () => {
    const changed = text?.trim();
    if (!changed) return setOutcome({ text: 'Write something, or cancel the message.', isError: true });
    // At once: what one types next is another message.
    onWrite();
    return run(
      {
        deed: `Changing “${start}”`,
        otherwise: 'Could not save the change. Try again.',
        changed: EVERY_PRESS,
      },
      () => inOrder(() => correct(changed)),
    );
  };
  const correct = async (changed: string) => {
    /** Its text was neither changed nor given up meanwhile. */
    const isWanted = () => correctionIn(conversation.id, id) === text;
    try {
      await api.editScheduled(id, changed);
    } catch (failure) {
      // It may be saved, and only the answer lost. If that cannot be known now, one may as well save it again.
      const planned = isRefused(failure) ? [] : await left().catch(() => []);
      const isSaved = planned.some(item => item.id === id && item.content === changed);
      if (!isSaved && isWanted()) {
        // Another window may have cancelled it.
        void refresh();
        throw failure;
      }
    }
    // Before the field closes: "Cancel" gives back the text that is shown then.
    await refresh();
    if (!isWanted()) return;
    if (!line.current?.contains(document.activeElement)) leave();
    // Somebody has come back to it, and goes on with what is planned by now.
    else setCorrection(conversation.id, id, { id, content: changed, sendAt, text: changed });
  };
  const left = () => api.scheduled(getScheduledTarget(conversation));
  /** Once it is due, it may have been posted, and not cancelled. */
  const leftBefore = async () => (Date.parse(sendAt) > serverNow() ? left() : [{ id }]);
  const withdraw = () => {
    if (hasOwnKeyboard()) onWrite();
    return run(
      { deed: `Cancelling “${start}”`, otherwise: 'Could not cancel the message. Try again.' },
      async () => {
        await takeAway(id, api.unschedule(id), leftBefore).catch(failure => {
          void refresh();
          throw failure;
        });
        returnText(conversation.id, { text: content }, '');
        // Until it has left the list, another press would give its words back again.
        await refresh();
      },
    );
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing) return;
    if (event.key === 'Escape') leave();
    else if (event.key === 'Enter' && !event.shiftKey) void save();
    else return;
    event.preventDefault();
  };
  return (
    <>
      <div className={styles.line} ref={line}>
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
              onClick={() => {
                onEdit();
                setBegun(true);
                setText(content);
              }}
            >
              Edit
            </Button>
          </>
        ) : (
          <>
            <Clock className="icon-small" />
            <Correction
              // Not for a change that was left open earlier: then the focus belongs to the composer.
              takesFocus={isBegun}
              aria-label={`Edit scheduled message for ${time}`}
              maxLength={LONGEST_TEXT}
              error={error}
              value={text}
              onChange={({ currentTarget }) => setText(currentTarget.value)}
              onKeyDown={onKeyDown}
            />
            {/* Pressed again, it saves what was changed since. */}
            <Button kind="quiet" size="small" aria-busy={busy} onClick={save}>
              Save
            </Button>
          </>
        )}
        {text === null ? (
          <Button
            kind="quiet"
            size="small"
            aria-label={`Cancel scheduled message: ${start}`}
            busy={busy && 'Cancel'}
            onMouseDown={keepFocus}
            onClick={withdraw}
          >
            Cancel
          </Button>
        ) : (
          <Button kind="quiet" size="small" aria-label="Cancel editing" onClick={leave}>
            Cancel
          </Button>
        )}
      </div>
      {text === null && outcome && (
        <div className={styles.line}>
          <OutcomeLine {...outcome} />
        </div>
      )}
    </>
  );
}

type CorrectionProps = ComponentProps<typeof TextArea> & {
  readonly value: string;
  readonly takesFocus: boolean;
};

/** Not a field of one line: browsers would run the lines of the message together. */
function Correction({ takesFocus, ...props }: CorrectionProps) {
  const field = useRef<HTMLTextAreaElement>(null);
  useAutoGrow(field, props.value);
  useLayoutEffect(() => {
    if (takesFocus && field.current) writeAtEnd(field.current);
  }, [takesFocus]);
  return <TextArea {...props} ref={field} className="grow" enterKeyHint="send" rows={1} />;
}
