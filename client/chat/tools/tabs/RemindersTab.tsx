import { Clock } from 'lucide-react';
import { ignoreFailure } from '#core/async.ts';
import { shortDateTime } from '#core/format.ts';
import { api } from '#core/requests/api.ts';
import { Button } from '#ui/controls/Button.tsx';
import { FoundMessage } from '../FoundMessage.tsx';
import styles from '../tools.module.css';
import type { AllChannelsTabProps } from './tabProps.ts';
import { useOwnList } from './useOwnList.ts';

/** The messages that the user wants to be reminded of. */
export function RemindersTab({ channelNames, people, onJump }: AllChannelsTabProps) {
  const { items, forget } = useOwnList(api.reminders);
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
            void ignoreFailure(api.deleteReminder(reminder.id), 'the list is read again when it is opened');
            forget(reminder);
          }}
        >
          Cancel
        </Button>
      </FoundMessage>
    </section>
  ));
}
