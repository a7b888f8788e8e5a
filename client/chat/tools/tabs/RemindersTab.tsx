/*
 * Lists the user's reminders across channels, each with its due time, its message and a button
 * that cancels it. The list is fetched once through useLoaded and isn't edited afterwards.
 * Cancelling only records the id in useRemovals, and the fetched list is filtered by those records
 * on render. A refused cancellation therefore brings the reminder back in its old place without
 * another fetch.
 */
import { Clock } from 'lucide-react';
import type { Reminder } from '#contract/people/account.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { api } from '#core/requests/api.ts';
import { shortDateTime } from '#core/text/format.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { FoundMessage } from '../FoundMessage.tsx';
import styles from '../tools.module.css';
import { useRemovals } from '../useRemovals.ts';
import type { AllChannelsTabProps } from './tabProps.ts';

export function RemindersTab({ channelNames, people, onJump }: AllChannelsTabProps) {
  const { isRemoved, errorOf, remove } = useRemovals<string>('Could not cancel the reminder.');
  const reminders = useLoaded('reminders', {
    load: () => api.reminders(),
    getErrorText: () => 'Could not load your reminders.',
  });
  const show = (reminder: Reminder) => {
    // A text only after a failed cancellation. It is undefined for a reminder nobody tried to
    // cancel and null for a hidden one, so neither shows an error line.
    const error = errorOf(reminder.id);
    return (
      <section key={reminder.id} className={styles.reminder}>
        <p className={styles.due}>
          <Clock className="icon-small" />
          <time dateTime={reminder.remindAt}>{shortDateTime(reminder.remindAt)}</time>
        </p>
        <FoundMessage
          message={reminder.message}
          channelName={channelNames.get(reminder.message.channelId)}
          people={people}
          onJump={() => onJump(reminder.message)}
        >
          <Button
            kind="quiet"
            size="small"
            onClick={() => remove(reminder.id, () => api.deleteReminder(reminder.id))}
          >
            Cancel
          </Button>
          {error && <OutcomeLine text={error} isError />}
        </FoundMessage>
      </section>
    );
  };
  // Data that is not there yet stays undefined through the optional call, rather than becoming an
  // empty list that would look like having no reminders.
  return (
    <Loaded
      from={{ ...reminders, data: reminders.data?.filter(({ id }) => !isRemoved(id)) }}
      loading={<p className={styles.waiting}>Loading…</p>}
      empty={<p className={styles.waiting}>No reminders. Open a message’s ⋯ menu and choose Remind me.</p>}
    >
      {due => due.map(show)}
    </Loaded>
  );
}
