import { navigateTo } from '#core/navigation/goTo.ts';
import type { LiveRoom } from '#core/servers/liveRooms.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { useVoiceInvites } from '#voice/stores/voiceInvites.ts';

/** Opens a voice channel, and joins it if the user isn't in it yet. */
export function enterVoice({ server, channel }: Pick<LiveRoom, 'server' | 'channel'>): void {
  const target = { serverId: server.id, channelId: channel.id };
  if (useVoice.getState().channelId === channel.id) navigateTo({ type: 'channel', ...target });
  else useVoiceInvites.getState().go(target.serverId, target.channelId);
}
