import { Clock } from 'lucide-react';
import { useCallback, useState } from 'react';
import type { Reminder } from '#contract/people/account.ts';
import { type RetryOptions, retryUntilAnswered } from '#core/hub/retryUntilAnswered.ts';
import { api } from '#core/requests/api.ts';
import { shortDateTime } from '#core/text/format.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { FoundMessage } from '../FoundMessage.tsx';
import styles from '../tools.module.css';
import { useCopies } from '../useCopies.ts';
import { useRemovals } from '../useRemovals.ts';
import type { AllChannelsTabProps } from './tabProps.ts';

export function RemindersTab({ channelNames, people, onJump }: AllChannelsTabProps) {
  const [reminders, setReminders] = useState<readonly Reminder[]>([]);
  const { isRemoved, errorOf, remove } = useRemovals<string>('Could not cancel the reminder.');
  const load = useCallback(async (tries: RetryOptions) => {
    const loaded = await retryUntilAnswered(api.reminders, tries);
    setReminders(loaded);
    return [...new Map(loaded.map(({ message }) => [message.id, message])).values()];
  }, []);
  const messages = useCopies(load, 'Could not load your reminders.');
  const items =
    messages.data &&
    reminders.flatMap(reminder => {
      if (isRemoved(reminder.id)) return [];
      const message = messages.data?.find(({ id }) => id === reminder.message.id);
      return message ? [{ ...reminder, message }] : [];
    });
  const show = (reminder: Reminder, error = errorOf(reminder.id)) => (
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
          onClick={() => remove(reminder.id, () => retryUntilAnswered(() => api.deleteReminder(reminder.id)))}
        >
          Cancel
        </Button>
        {error && <OutcomeLine text={error} isError />}
      </FoundMessage>
    </section>
  );
  return (
    <Loaded
      from={{ ...messages, data: items }}
      loading={<p className={styles.waiting}>Loading…</p>}
      empty={<p className={styles.waiting}>No reminders. Open a message’s ⋯ menu and choose Remind me.</p>}
    >
      {due => due.map(reminder => show(reminder))}
    </Loaded>
  );
}
