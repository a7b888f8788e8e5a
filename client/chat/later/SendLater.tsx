import { CalendarClock, X } from 'lucide-react';
import { useRef, useState } from 'react';
import { errorText } from '#core/errorText.ts';
import { api } from '#core/requests/api.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { CardButton } from '#ui/rows/Card.tsx';
import type { ComposerDialogProps } from '../composerProps.ts';
import { useConversation } from '../conversationContext.ts';
import { draftIn, useDrafts, writeDraft } from '../drafts/drafts.ts';
import styles from './later.module.css';
import { refreshScheduled, targetOf } from './scheduled.ts';
import { scheduleDateLabel, schedulePresets, toDateTimeLocal } from './scheduleTimes.ts';

/** Asks when the text in the composer shall be sent. */
export default function SendLater({ onClose }: ComposerDialogProps) {
  const conversation = useConversation();
  const { id } = conversation;
  const written = useDrafts(drafts => drafts[id]?.text ?? '');
  const text = written.trim();
  const now = new Date();
  // Drawn anew, they are counted from now: a dialog may stand open for long.
  const presets = schedulePresets(now);
  const [time, setTime] = useState(() => toDateTimeLocal(new Date(now.getTime() + 3_600_000)));
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState('');
  const field = useRef<HTMLInputElement>(null);

  const schedule = async (at: Date) => {
    if (isBusy) return;
    if (!text) {
      setError('Type a message first.');
      return;
    }
    setBusy(true);
    setError('');
    try {
      await api.schedule(targetOf(conversation), text, at.toISOString());
    } catch (failure) {
      setError(errorText(failure, 'Could not schedule the message.'));
      setBusy(false);
      return;
    }
    // What was written since stays.
    if (draftIn(id).text === written) writeDraft(id, '');
    void refreshScheduled(conversation);
    onClose();
  };
  const isOff = isBusy || !text;
  return (
    <Dialog
      title="Send later"
      end={
        <IconButton label="Close" onClick={onClose}>
          <X />
        </IconButton>
      }
      onClose={onClose}
      onSubmit={() => time && schedule(new Date(time))}
    >
      <blockquote className={`scroll ${styles.text}`}>
        {text || 'Type a message in the box first.'}
      </blockquote>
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
      <div className={styles.own}>
        <Field
          ref={field}
          label="Pick a time"
          type="datetime-local"
          min={toDateTimeLocal(now)}
          value={time}
          onChange={({ currentTarget }) => setTime(currentTarget.value)}
          end={
            <IconButton label="Open calendar" onClick={() => field.current?.showPicker()}>
              <CalendarClock className="icon-small" />
            </IconButton>
          }
        />
        <Button type="submit" kind="primary" disabled={isOff || !time}>
          Schedule
        </Button>
      </div>
      {error && (
        <p className="hint error" role="alert">
          {error}
        </p>
      )}
    </Dialog>
  );
}
