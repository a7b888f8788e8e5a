import { Clock } from 'lucide-react';
import { useCallback, useState } from 'react';
import type { Reminder } from '#contract/people/account.ts';
import { ignoreFailure } from '#core/async.ts';
import { shortDateTime } from '#core/format.ts';
import { lastingRequest, untilAnswered } from '#core/hub/untilAnswered.ts';
import { api } from '#core/requests/api.ts';
import { Button } from '#ui/controls/Button.tsx';
import { FoundMessage } from '../FoundMessage.tsx';
import styles from '../tools.module.css';
import { useCopies } from '../useCopies.ts';
import type { AllChannelsTabProps } from './tabProps.ts';

/** The messages that the user wants to be reminded of. */
export function RemindersTab({ channelNames, people, onJump }: AllChannelsTabProps) {
  const [reminders, setReminders] = useState<readonly Reminder[]>([]);
  const [cancelled, setCancelled] = useState<readonly string[]>([]);
  const load = useCallback(async () => {
    const loaded = await untilAnswered(api.reminders);
    setReminders(loaded);
    return [...new Map(loaded.map(({ message }) => [message.id, message])).values()];
  }, []);
  const messages = useCopies(load);
  const items =
    messages &&
    reminders.flatMap(reminder => {
      if (cancelled.includes(reminder.id)) return [];
      const message = messages.find(({ id }) => id === reminder.message.id);
      return message ? [{ ...reminder, message }] : [];
    });
  if (!items) return <p className={styles.waiting}>Loading…</p>;
  if (items.length === 0) {
    return <p className={styles.waiting}>No reminders. Open a message’s ⋯ menu and choose Remind me.</p>;
  }
  return items.map(reminder => (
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
          onClick={() => {
            const told = lastingRequest(() => api.deleteReminder(reminder.id));
            void ignoreFailure(told, 'a reminder that the server does not know is none');
            setCancelled([...cancelled, reminder.id]);
          }}
        >
          Cancel
        </Button>
      </FoundMessage>
    </section>
  ));
}
