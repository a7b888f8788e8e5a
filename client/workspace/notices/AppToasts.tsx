import { lazyComponent } from '#core/lazyComponent.ts';
import { useDueReminders } from '#core/messages/hubEvents/reminders.ts';
import { useNews } from '#core/notices/news.ts';
import { useBuzz } from '#core/people/buzz.ts';
import { useGamePing } from '#core/people/friendGamePing.ts';
import { useVoiceInvites } from '#voice/stores/voiceInvites.ts';

const FriendToasts = lazyComponent(() => import('./FriendToasts.tsx'), 'soon');

/** What friends want of one right now, and what else one must know, over whatever screen is open. Each toast goes when its store clears it. */
export function AppToasts() {
  const invite = useVoiceInvites(state => state.incoming);
  const buzz = useBuzz(state => state.incoming);
  const ping = useGamePing(state => state.ping);
  const news = useNews(state => state.news);
  // One at a time: many may have come due while nobody was here.
  const reminder = useDueReminders(({ messages }) => messages[0]);
  return (
    (invite || buzz || ping || news || reminder) && (
      <FriendToasts invite={invite} buzz={buzz} ping={ping} news={news} reminder={reminder} />
    )
  );
}
