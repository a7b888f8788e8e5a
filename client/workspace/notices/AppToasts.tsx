import { useEffect } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useDueReminders } from '#core/messages/hubEvents/reminders.ts';
import { getRemovedToast, showToast, useToastMessage } from '#core/notifications/toastMessage.ts';
import { useGamePing } from '#core/people/activity/notifyAboutGames.ts';
import { useBuzz } from '#core/people/buzz.ts';
import { useVoiceInvites } from '#voice/stores/voiceInvites.ts';
import { useFreshChannels, useIsListed, useLostChats } from './lostChats.ts';

const FriendToasts = lazyComponent(() => import('./FriendToasts.tsx'), 'next');

/**
 * Notifications about friends, reminders and other notices, above whatever screen is open. Each toast disappears
 * when its store clears it.
 */
export function AppToasts() {
  const invite = useVoiceInvites(state => state.incoming);
  const buzz = useBuzz(state => state.incoming);
  const ping = useGamePing(state => state.ping);
  const message = useToastMessage(state => state.message);
  const [lostId] = useLostChats();
  const isBack = useIsListed(message?.chatId ?? '');
  useEffect(() => {
    // Close the toast when the user can open the channel again, for example because a ban was lifted.
    if (isBack) showToast(null);
  }, [isBack]);
  const news = message ?? (lostId === undefined ? null : { ...getRemovedToast('channel'), chatId: lostId });
  useFreshChannels(Boolean(news?.chatId));
  // Show one reminder at a time: many may have become due while the user was away.
  const reminder = useDueReminders(({ messages }) => messages[0]);
  return (
    (invite || buzz || ping || news || reminder) && (
      <FriendToasts invite={invite} buzz={buzz} ping={ping} news={news} reminder={reminder} />
    )
  );
}
