/*
 * Adds up what waits for the user outside the room into the single number on the toolbar's tablet
 * button. Each part comes from its own store, and a change in any of them updates the sum.
 */
import { useChat } from '#core/messages/chat.ts';
import { countUnreadTotal } from '#core/messages/unread/unreadSums.ts';
import { useWaitingAtHome } from '#core/messages/waitingCounts.ts';
import { useRoom } from '#core/navigation/room.ts';
import { useBuzz } from '#core/people/buzz.ts';
import { useSettings } from '#core/settings/settings.ts';
import { useCall } from '#voice/stores/call.ts';
import { useVoiceInvites } from '#voice/stores/voiceInvites.ts';

/** Counts everything outside the room that needs the user's attention: messages, invites, calls and visitors. */
export function useTabletBadgeCount(): number {
  const mutedChannels = useSettings(state => state.mutedChannels);
  const atHome = useWaitingAtHome();
  // Summed inside the selector, so a chat change that leaves the total the same causes no render.
  const unread = useChat(state => countUnreadTotal(state.unread, mutedChannels, atHome));
  const isInvited = useVoiceInvites(state => state.incoming !== null);
  const isBuzzed = useBuzz(state => state.incoming !== null);
  const isCalled = useCall(state => state.status === 'incoming');
  const atTheDoor = useRoom(state => state.entryRequestCount);
  // An invite, a buzz and a call add at most 1 each. For example, 4 unread, an incoming call and 2
  // entry requests give 4 + 0 + 0 + 1 + 2 = 7.
  return unread + Number(isInvited) + Number(isBuzzed) + Number(isCalled) + atTheDoor;
}
