import { ChevronDown, ChevronUp, Clock } from 'lucide-react';
import { type ComponentProps, type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react';
import { ALWAYS_RUN, useAction } from '#core/actions/useAction.ts';
import { createQueue } from '#core/async.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { api } from '#core/requests/api.ts';
import { isRefused } from '#core/requests/failure.ts';
import { getServerTime } from '#core/time/serverTime.ts';
import { cutText } from '#rules/text/cutText.ts';
import { Button } from '#ui/controls/Button.tsx';
import { TextArea } from '#ui/controls/Field.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { useConversation } from '../conversationContext.ts';
import { getDraft, useDrafts } from '../drafts/drafts.ts';
import { returnText } from '../drafts/field.ts';
import { writeAtEnd } from '../writing/edits.ts';
import { useAutoGrow } from '../writing/useAutoGrow.ts';
import styles from './later.module.css';
import { getScheduledTarget, refreshScheduled, type ScheduledItem, setCorrection } from './scheduled.ts';
import { scheduleTimeLabel } from './scheduleTimes.ts';

/** Lists with more messages than this are collapsed. */
const MAX_SHOWN = 2;
const MAX_TEXT_LENGTH = 4_000;

export type ScheduledListProps = {
  readonly items: readonly ScheduledItem[];
  /** Moves the focus to the composer. */
  onWrite(): void;
};

export default function ScheduledList({ items, onWrite }: ScheduledListProps) {
  const { id } = useConversation();
  // Open from the start if a message is being corrected, so that its field is visible even in a long list.
  const [isOpen, setOpen] = useState(() => getDraft(id).corrections.length > 0);
  const hasToggle = items.length > MAX_SHOWN;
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

const findCorrection = (chatId: string, messageId: string): string | null =>
  getDraft(chatId).corrections.find(({ id }) => id === messageId)?.text ?? null;

type ScheduledPillProps = Pick<ScheduledListProps, 'onWrite'> & {
  readonly item: ScheduledItem;
  onEdit(): void;
};

function ScheduledPill({ item: { id, content, sendAt }, onEdit, onWrite }: ScheduledPillProps) {
  const conversation = useConversation();
  const refresh = () => refreshScheduled(conversation);
  /** Null while the message isn't being corrected. */
  const text = useDrafts(() => findCorrection(conversation.id, id));
  const [hasStarted, setStarted] = useState(false);
  const line = useRef<HTMLDivElement>(null);
  const setText = (next: string | null) =>
    setCorrection(conversation.id, id, next === null ? null : { id, content, sendAt, text: next });
  const { busy, isBusyWith, outcome, error, setOutcome, run } = useAction();
  /** Corrections are saved one after the other, so that the last one counts. */
  const [enqueue] = useState(createQueue);
  const time = scheduleTimeLabel(sendAt);
  const start = cutText(content, 40);

  const stopEditing = () => {
    if (line.current?.contains(document.activeElement)) onWrite();
    setText(null);
    setOutcome(null);
  };
  const save = () => {
    const changed = text?.trim();
    if (!changed) return setOutcome({ text: 'Write something, or cancel the message.', isError: true });
    // Move the focus now, without waiting for the response: what the user types next is another message.
    onWrite();
    return run(
      {
        actionName: `Editing your message “${start}”`,
        errorText: 'Could not save the change. Try again.',
        changed: ALWAYS_RUN,
      },
      () => enqueue(() => saveCorrection(changed)),
    );
  };
  const saveCorrection = async (changed: string) => {
    /** True if the correction was neither changed nor cancelled in the meantime. */
    const isWanted = () => findCorrection(conversation.id, id) === text;
    try {
      await api.editScheduled(id, changed);
    } catch (failure) {
      // The correction may have been saved, and only the response lost. If that can't be checked,
      // the user can save it again.
      const scheduled = isRefused(failure) ? [] : await loadScheduled().catch(() => []);
      const isSaved = scheduled.some(item => item.id === id && item.content === changed);
      if (!isSaved && isWanted()) {
        // Refresh the list, because another window may have cancelled the message.
        void refresh();
        throw failure;
      }
    }
    // Refresh the list before the field closes, because "Cancel" returns the list's text to the composer.
    await refresh();
    if (!isWanted()) return;
    if (!line.current?.contains(document.activeElement)) stopEditing();
    // The user has come back to the field, and continues with the saved text.
    else setCorrection(conversation.id, id, { id, content: changed, sendAt, text: changed });
  };
  const loadScheduled = () => api.scheduled(getScheduledTarget(conversation));
  /** True if the message was cancelled and only the response got lost. If the message was due, it may have been posted. */
  const isCancelled = async () =>
    Date.parse(sendAt) > getServerTime() && !(await loadScheduled()).some(item => item.id === id);
  const cancel = () => {
    if (hasOwnKeyboard()) onWrite();
    return run(
      {
        actionName: `Cancelling your message “${start}”`,
        errorText: 'Could not cancel the message. Try again.',
      },
      async () => {
        await api.unschedule(id).catch(async failure => {
          if (await isCancelled().catch(() => false)) return;
          // The message was posted while the user was correcting it.
          if (isRefused(failure)) setText(null);
          void refresh();
          throw failure;
        });
        returnText(conversation.id, text?.trim() || content, '');
        setText(null);
        // Wait until the message is removed from the list, because another press would return its text again.
        await refresh();
      },
    );
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing) return;
    if (event.key === 'Escape') stopEditing();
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
                setStarted(true);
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
              // A correction that was left open earlier doesn't take the focus when the list appears. The composer does.
              takesFocus={hasStarted}
              aria-label={`Edit scheduled message for ${time}`}
              maxLength={MAX_TEXT_LENGTH}
              error={error}
              value={text}
              onChange={({ currentTarget }) => setText(currentTarget.value)}
              onKeyDown={onKeyDown}
            />
            {/* Can be pressed while saving, to save newer changes. */}
            <Button kind="quiet" size="small" aria-busy={busy} onClick={save}>
              Save
            </Button>
          </>
        )}
        <Button
          kind="quiet"
          size="small"
          aria-label={`Cancel scheduled message: ${start}`}
          busy={isBusyWith('') && 'Cancel'}
          onMouseDown={keepFocus}
          onClick={cancel}
        >
          Cancel
        </Button>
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

/** A text area, because a single-line field would remove the message's line breaks. */
function Correction({ takesFocus, ...props }: CorrectionProps) {
  const field = useRef<HTMLTextAreaElement>(null);
  useAutoGrow(field, props.value);
  useLayoutEffect(() => {
    if (takesFocus && field.current) writeAtEnd(field.current);
  }, [takesFocus]);
  return <TextArea {...props} ref={field} className="grow" enterKeyHint="send" rows={1} />;
}
