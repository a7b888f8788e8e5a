import { AlarmClock, X } from 'lucide-react';
import { showInChannel } from '#chat/tools/jumpToChannelMessage.ts';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { createDueNotification, dismissReminder } from '#core/messages/hubEvents/reminders.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Toast } from '#ui/notices/Toast.tsx';
import styles from './notices.module.css';

/** A toast that stays until the user opens or dismisses it, because they may come back much later. */
export function ReminderToast({ message }: { message: ChannelMessage }) {
  const { id, channelId } = message;
  const { title, body } = createDueNotification(message);
  const dismiss = () => dismissReminder(id);
  const open = () => {
    dismiss();
    // Create the target again: the channel's server may have loaded only after the reminder arrived.
    const { target } = createDueNotification(message);
    emitWindowEvent('quorvel:open-target', target ?? { type: 'channel', channelId });
    showInChannel(message);
  };
  return (
    <Toast
      picture={
        <span className={styles.sign} aria-hidden="true">
          <AlarmClock />
        </span>
      }
      title={title}
      text={body}
      actions={
        <Button size="small" kind="warm" onClick={open}>
          Open
        </Button>
      }
      end={
        <IconButton label="Dismiss" onClick={dismiss}>
          <X />
        </IconButton>
      }
    />
  );
}
