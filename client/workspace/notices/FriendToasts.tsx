import type { VoiceInvite } from '#contract/talk/calls.ts';
import type { BuzzEvent } from '#contract/talk/direct.ts';
import type { GameStart } from '#core/people/friendGamePing.ts';
import { ToastStack } from '#ui/notices/Toast.tsx';
import { BuzzToast, GamePingToast } from './FriendActivity.tsx';
import { VoiceInviteToast } from './VoiceInviteToast.tsx';

interface FriendToastsProps {
  invite: VoiceInvite | null;
  buzz: BuzzEvent | null;
  ping: GameStart | null;
}

/** News of somebody else, or about something else, begins a toast of its own. */
export default function FriendToasts({ invite, buzz, ping }: FriendToastsProps) {
  return (
    <ToastStack label="Friend activity notifications">
      {invite && <VoiceInviteToast key={`${invite.from.id} ${invite.channelId}`} invite={invite} />}
      {buzz && <BuzzToast key={`${buzz.from.id} ${buzz.conversationId}`} buzz={buzz} />}
      {ping && <GamePingToast key={`${ping.friend.id} ${ping.game}`} ping={ping} />}
    </ToastStack>
  );
}
