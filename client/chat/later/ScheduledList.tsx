/*
 * Shows scheduled messages as rows that can be edited or cancelled in place, and folds them behind
 * a toggle when there are more than two. Each row holds its own edit text, where null selects the
 * reading view. Saving and cancelling share the row's single `useAction`: they change the message
 * on the server and then await `onChanged`, so a row shows new content only once the list has been
 * loaded again. The focus goes back to the composer through `onWrite`.
 */
import { ChevronDown, ChevronUp, Clock } from 'lucide-react';
import { type ComponentProps, type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react';
import type { ScheduledMessage } from '#contract/people/account.ts';
import { useAction } from '#core/actions/useAction.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { api } from '#core/requests/api.ts';
import { cutText } from '#rules/text/cutText.ts';
import { Button } from '#ui/controls/Button.tsx';
import { TextArea } from '#ui/controls/Field.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { useConversation } from '../conversationContext.ts';
import { returnText } from '../drafts/field.ts';
import { writeAtEnd } from '../writing/edits.ts';
import { useAutoGrow } from '../writing/useAutoGrow.ts';
import styles from './later.module.css';
import { scheduleTimeLabel } from './scheduleTimes.ts';

/** Lists with more messages than this are collapsed. */
const MAX_SHOWN = 2;
/**
 * `maxLength` counts UTF-16 code units, so an emoji outside the basic plane takes two or more of
 * these.
 */
const MAX_TEXT_LENGTH = 4_000;

type ListProps = {
  /** Loads the list again. */
  onChanged(): Promise<void>;
  /** Moves the focus to the composer. */
  onWrite(): void;
};

type ScheduledListProps = ListProps & { readonly items: readonly ScheduledMessage[] };

export default function ScheduledList({ items, ...list }: ScheduledListProps) {
  const [isOpen, setOpen] = useState(false);
  // Two messages show as two rows without a toggle. Three show only the toggle until it is opened.
  // If the list shrinks back to two, the rows appear whatever `isOpen` says.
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
      {(isOpen || !hasToggle) && items.map(item => <ScheduledPill key={item.id} item={item} {...list} />)}
    </>
  );
}

type ScheduledPillProps = ListProps & { readonly item: ScheduledMessage };

function ScheduledPill({ item: { id, content, sendAt }, onChanged, onWrite }: ScheduledPillProps) {
  const conversation = useConversation();
  /** Null while the message isn't being edited. */
  const [text, setText] = useState<string | null>(null);
  // Shared by save and cancel: while either runs, the field is read-only and both buttons get a
  // busy label. `error` belongs to the open field, and `outcome` is drawn below the row only while
  // it isn't being edited.
  const { busy, outcome, error, setOutcome, run } = useAction();
  const time = scheduleTimeLabel(sendAt);
  // Used in the button labels, which tell the rows apart without reading out a long message.
  const start = cutText(content, 40);

  const save = async () => {
    // Blank text becomes an empty string and stops at the next line. Emptying the field therefore
    // never deletes the message; that takes the Cancel button.
    const changed = text?.trim();
    if (!changed) return setOutcome({ text: 'Write something, or cancel the message.', isError: true });
    // Move the focus now, without waiting for the response: what the user types next is another message.
    onWrite();
    // The reload is part of the action, so the field stays open until the list has the new
    // content. Closing it earlier would briefly show the old text. If either call fails, `text` is
    // kept and the user can try again.
    const isSaved = await run({ errorText: 'Could not save the change. Try again.' }, async () => {
      await api.editScheduled(id, changed);
      await onChanged();
    });
    if (isSaved) setText(null);
  };
  const cancel = () => {
    // Focusing a text box on a touch device can open the on-screen keyboard, so the focus moves
    // only where `hasOwnKeyboard` allows it.
    if (hasOwnKeyboard()) onWrite();
    return run({ errorText: 'Could not cancel the message. Try again.' }, async () => {
      try {
        await api.unschedule(id);
        // Runs only after the server has dropped the message, so the text can't be in the draft
        // and still be scheduled. An unsaved edit wins: with “Soup” changed to “Stew”, “Stew”
        // returns. A blank field falls back to “Soup”.
        returnText(conversation.id, text?.trim() || content, '');
      } finally {
        // Also after a failure: the message may have been posted or cancelled elsewhere, and the
        // row would otherwise stay although it is gone.
        await onChanged();
      }
    });
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // During input method composition, Enter and Escape belong to the suggested characters and
    // must neither save nor close the field.
    if (event.nativeEvent.isComposing) return;
    if (event.key === 'Escape') {
      onWrite();
      setText(null);
      // Without this, the error of an earlier failed save would appear under the row as soon as
      // the field closes.
      setOutcome(null);
    } else if (event.key === 'Enter' && !event.shiftKey) void save();
    else return;
    // Reached only for Escape and for Enter without Shift, where it keeps a line break out of the
    // text. Shift+Enter has returned above and still adds one.
    event.preventDefault();
  };
  return (
    <>
      <div className={styles.line}>
        <Clock className="icon-small" />
        {text === null ? (
          <>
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
            <EditField
              aria-label={`Edit scheduled message for ${time}`}
              maxLength={MAX_TEXT_LENGTH}
              error={error}
              readOnly={busy}
              value={text}
              onChange={({ currentTarget }) => setText(currentTarget.value)}
              onKeyDown={onKeyDown}
            />
            <Button kind="quiet" size="small" busy={busy && 'Save'} onClick={save}>
              Save
            </Button>
          </>
        )}
        <Button
          kind="quiet"
          size="small"
          aria-label={`Cancel scheduled message: ${start}`}
          busy={busy && 'Cancel'}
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

/** A text area, because a single-line field would remove the message's line breaks. */
function EditField(props: ComponentProps<typeof TextArea> & { readonly value: string }) {
  const field = useRef<HTMLTextAreaElement>(null);
  useAutoGrow(field, props.value);
  // Runs once, when the field appears. Repeating it for each value would disturb the caret of
  // somebody typing in the middle of the text.
  useLayoutEffect(() => {
    if (field.current) writeAtEnd(field.current);
  }, []);
  return <TextArea {...props} ref={field} className="grow" enterKeyHint="send" rows={1} />;
}
