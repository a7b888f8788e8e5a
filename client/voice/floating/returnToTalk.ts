/*
 * Brings the user from the floating window back to the call or channel that it showed. Both
 * branches first compare the target with what the stores hold now, because the talk may have ended
 * or changed since the target was made. On a mismatch nothing happens.
 */
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { useCall } from '../stores/call.ts';
import { useVoice } from '../stores/voice.ts';
import { useVoiceInvites } from '../stores/voiceInvites.ts';
import type { FloatingSource } from './floatingSource.ts';

/** Opens the talk that picture-in-picture was showing, if the user is still in it. */
export function returnToTalk(target: FloatingSource): void {
  const call = useCall.getState();
  if (target.talkKind === 'direct') {
    const { conversationId, userId } = target;
    const isOn =
      call.status === 'active' && call.other?.id === userId && call.conversationId === conversationId;
    if (!isOn) return;
    // Without a conversation id there is nothing to open, but the call is still undocked.
    if (conversationId) emitWindowEvent('quorvel:open-dm', conversationId);
    call.setDocked(false);
    return;
  }
  const { channelId, serverId } = useVoice.getState();
  if (!serverId || channelId !== target.channelId || serverId !== target.serverId) return;
  call.setDocked(true);
  useVoiceInvites.getState().go(serverId, channelId, true);
}
