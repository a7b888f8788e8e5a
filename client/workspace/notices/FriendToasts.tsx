/*
 * Stacks the notices about other people and events, one for each prop that holds something, in a
 * fixed order from voice invite to reminder. The component keeps no state, so a toast leaves when
 * its prop becomes null or undefined. None of the toasts gets a callback from here: the invite
 * toast calls the voice invite store itself, and the others live in neighbouring modules.
 */
import { Volume2 } from 'lucide-react';
import type { BuzzEvent } from '#contract/chat/direct.ts';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import type { VoiceInvite } from '#contract/voice/calls.ts';
import type { ToastMessage } from '#core/notifications/toastMessage.ts';
import type { GameStart } from '#core/people/activity/notifyAboutGames.ts';
import { HomeFace } from '#parts/HomeFace.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Toast, ToastStack } from '#ui/notices/Toast.tsx';
import { useVoiceInvites } from '#voice/stores/voiceInvites.ts';
import { BuzzToast, GamePingToast } from './FriendActivity.tsx';
import { MessageToast } from './MessageToast.tsx';
import styles from './notices.module.css';
import { ReminderToast } from './ReminderToast.tsx';

type FriendToastsProps = {
  invite: VoiceInvite | null;
  buzz: BuzzEvent | null;
  ping: GameStart | null;
  news: ToastMessage | null;
  reminder: ChannelMessage | undefined;
};

/** Each toast has a key, so that news about another person or topic starts a new toast. */
export default function FriendToasts({ invite, buzz, ping, news, reminder }: FriendToastsProps) {
  // The keys also restart countdowns. MessageToast sets its timer only on mount, so news with
  // another title gets a fresh toast and its full time.
  return (
    <ToastStack label="Friend activity notifications">
      {invite && <VoiceInviteToast key={`${invite.from.id} ${invite.channelId}`} invite={invite} />}
      {buzz && <BuzzToast key={`${buzz.from.id} ${buzz.conversationId}`} buzz={buzz} />}
      {ping && <GamePingToast key={`${ping.friend.id} ${ping.game}`} ping={ping} />}
      {news && <MessageToast key={news.title} news={news} />}
      {reminder && <ReminderToast key={reminder.id} message={reminder} />}
    </ToastStack>
  );
}

/** A toast that stays until the user answers the invite. */
function VoiceInviteToast({ invite: { from, channelName } }: { invite: VoiceInvite }) {
  // Only the two actions are needed, so they are read without subscribing to the store. Neither is
  // handed the invite, so the store must know which one is being answered.
  const { accept, dismiss } = useVoiceInvites.getState();
  return (
    <Toast
      picture={<HomeFace person={from} size={44} />}
      title={`${from.displayName} invited you to ${channelName}`}
      text={
        <span className={styles.kind}>
          <Volume2 className="icon-tiny" /> Voice invite
        </span>
      }
      actions={
        <>
          <Button size="small" kind="quiet" onClick={dismiss}>
            Dismiss
          </Button>
          <Button size="small" kind="primary" onClick={accept}>
            Join
          </Button>
        </>
      }
    />
  );
}
