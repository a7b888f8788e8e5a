/*
 * Lets the user pick when to be reminded of a message, and closes itself shortly after the
 * reminder is set. Each row sends its minutes through `run`, whose outcome replaces the rows on
 * success. After a failure the rows stay, with the error below them, so the user can choose again.
 */
import { useEffect, useEffectEvent } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import type { ScreenProps } from '#core/navigation/screens.ts';
import { api } from '#core/requests/api.ts';
import { getRefusalText } from '#core/requests/failure.ts';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { RowItem } from '#ui/rows/RowItem.tsx';
import styles from './tools.module.css';

/** Labels, and times in minutes from now. */
const REMINDER_PRESETS = [
  ['In 15 minutes', 15],
  ['In 1 hour', 60],
  ['In 3 hours', 180],
  ['Tomorrow', 1_440],
  ['In a week', 10_080],
] as const;

/** How long the success message is shown. */
const DONE_MS = 900;

type RemindDialogProps = ScreenProps['remind'];

export default function RemindDialog({ message, onClose }: RemindDialogProps) {
  const { busy, isBusyWith, outcome, error, run } = useAction(getRefusalText);
  const isDone = outcome !== null && !error;
  // The minutes, as text, also mark which row is busy: after a press on 60, only
  // `isBusyWith('60')` holds and shows the waiting text, while all rows are disabled.
  const remind = (minutes: number) =>
    run({ errorText: 'Couldn’t set the reminder. Try again.', changed: `${minutes}` }, async () => {
      await api.addReminder(message.id, minutes);
      return 'Reminder set ✓';
    });
  // Lets the timer call the newest `onClose` without depending on it. As a dependency, a new
  // function on each render would start the wait again.
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (!isDone) return;
    const timer = setTimeout(() => close(), DONE_MS);
    // Stops the timer if the user closes the dialog first, so `onClose` isn't called a second
    // time.
    return () => clearTimeout(timer);
  }, [isDone]);
  return (
    <Dialog title="Remind me about this message" className={styles.remind} onClose={onClose}>
      {isDone ? (
        <p role="status">{outcome?.text}</p>
      ) : (
        <div>
          {REMINDER_PRESETS.map(([text, minutes]) => (
            <RowItem
              key={text}
              disabled={busy}
              end={isBusyWith(`${minutes}`) && 'Setting…'}
              onClick={() => remind(minutes)}
            >
              {text}
            </RowItem>
          ))}
        </div>
      )}
      {error && <OutcomeLine isError text={error} />}
    </Dialog>
  );
}
