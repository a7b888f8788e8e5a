/*
 * Schedules the text of the conversation's draft, either for a suggested time or for one picked in
 * a date-and-time field. The dialog reads the text live from the draft store and keeps only the
 * picked time itself. Both ways lead to `schedule`, which sends the request, then empties the
 * draft and its reply, and finally reports back through `onScheduled` and `onClose`. If the
 * request fails, the draft stays and the dialog remains open with the outcome.
 */
import { CalendarClock, X } from 'lucide-react';
import { useRef, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { api } from '#core/requests/api.ts';
import { useClock } from '#core/time/useClock.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { CardButton } from '#ui/rows/Card.tsx';
import type { ComposerDialogProps } from '../composerProps.ts';
import { useConversation } from '../conversationContext.ts';
import { useDrafts } from '../drafts/drafts.ts';
import { replyInDraft, writeDraft } from '../drafts/field.ts';
import styles from './later.module.css';
import { getScheduledTarget } from './scheduled.ts';
import { getSchedulePresets, HOUR_MS, scheduleDateLabel, toDateTimeLocal } from './scheduleTimes.ts';

type SendLaterProps = ComposerDialogProps & {
  onScheduled(): void;
};

/** Asks when to send the text in the composer. */
export default function SendLater({ onScheduled, onClose }: SendLaterProps) {
  const conversation = useConversation();
  const { id } = conversation;
  // A missing draft and one of only spaces both give an empty string, which turns off the preset
  // buttons and the submit button.
  const text = useDrafts(drafts => drafts[id]?.text.trim() ?? '');
  const isReply = useDrafts(drafts => Boolean(drafts[id]?.replyTo));
  const { busy, outcome, run } = useAction();
  // Keeps the suggested times up to date while the dialog is open.
  const now = useClock();
  const presets = getSchedulePresets(now);
  // The initial value is computed once, so a picked time isn't overwritten as `now` moves on,
  // unlike the presets. Opened at 19:54, the field starts at 20:54.
  const [time, setTime] = useState(() => toDateTimeLocal(new Date(now.getTime() + HOUR_MS)));
  const field = useRef<HTMLInputElement>(null);

  const schedule = async (at: Date) => {
    const errorText = 'Could not schedule the message.';
    const isPlanned = await run({ errorText }, async () => {
      // Thrown inside `run`, so it is reported in the same way as a failed request.
      if (!text) throw new Error('Type a message first.');
      // `toISOString` turns the local choice into UTC, so the server gets an exact moment whatever
      // the user's time zone.
      await api.schedule(getScheduledTarget(conversation), text, at.toISOString());
      // The draft is emptied only after the server has accepted the message. Doing it earlier
      // would lose the text on a failure.
      writeDraft(id, '');
      replyInDraft(id, null);
      onScheduled();
    });
    if (isPlanned) onClose();
  };
  // Includes `busy`, so that a second click on a preset can't schedule the same text twice.
  const isOff = busy || !text;
  return (
    <Dialog
      title="Send later"
      end={
        <IconButton label="Close" disabled={busy} onClick={onClose}>
          <X />
        </IconButton>
      }
      busy={busy}
      onClose={onClose}
      onSubmit={() => time && schedule(new Date(time))}
    >
      <blockquote className={`scroll ${styles.text}`}>
        {text || 'Type a message in the box first.'}
      </blockquote>
      {isReply && <p className="hint">This will be sent as a new message, not as a reply.</p>}
      <div className={styles.presets}>
        {presets.map(({ text: name, at }, index) => (
          <CardButton
            key={name}
            autoFocus={index === 0}
            className={styles.preset}
            disabled={isOff}
            onClick={() => schedule(at)}
          >
            <b>{name}</b>
            <small>{scheduleDateLabel(at)}</small>
          </CardButton>
        ))}
      </div>
      <div className={styles.picked}>
        <Field
          ref={field}
          label="Pick a time"
          type="datetime-local"
          min={toDateTimeLocal(now)}
          max="9999-12-31T23:59"
          value={time}
          onChange={({ currentTarget }) => setTime(currentTarget.value)}
          end={
            <IconButton label="Open calendar" onClick={() => field.current?.showPicker()}>
              <CalendarClock className="icon-small" />
            </IconButton>
          }
        />
        <Button type="submit" kind="primary" busy={busy && 'Scheduling…'} disabled={!text || !time}>
          Schedule
        </Button>
      </div>
      {outcome && <OutcomeLine {...outcome} />}
    </Dialog>
  );
}
