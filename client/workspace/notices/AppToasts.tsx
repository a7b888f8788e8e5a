import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useDueReminders } from '#core/messages/hubEvents/reminders.ts';
import { useToastMessage } from '#core/notifications/toastMessage.ts';
import { useGamePing } from '#core/people/activity/notifyAboutGames.ts';
import { useBuzz } from '#core/people/buzz.ts';
import { useVoiceInvites } from '#voice/stores/voiceInvites.ts';

const FriendToasts = lazyComponent(() => import('./FriendToasts.tsx'), 'next');

/**
 * Notifications about friends, reminders and other notices, above whatever screen is open. Each toast disappears
 * when its store clears it.
 */
export function AppToasts() {
  const invite = useVoiceInvites(state => state.incoming);
  const buzz = useBuzz(state => state.incoming);
  const ping = useGamePing(state => state.ping);
  const news = useToastMessage(state => state.message);
  // Show one reminder at a time: many may have become due while the user was away.
  const reminder = useDueReminders(({ messages }) => messages[0]);
  return (
    (invite || buzz || ping || news || reminder) && (
      <FriendToasts invite={invite} buzz={buzz} ping={ping} news={news} reminder={reminder} />
    )
  );
}
