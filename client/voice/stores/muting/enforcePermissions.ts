import { Permission } from '#contract/places/roles.ts';
import { combineStops } from '#core/listeners.ts';
import { followList, getServerLists, reloadLists, useServerLists } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { hasPermission } from '#rules/permissions.ts';
import { useVoice } from '../voice.ts';
import type { VoiceState } from '../voiceState.ts';

/**
 * Explains why the user can't speak or show video in this server's voice channels, based on its member list.
 * Returns null if they can.
 */
function getDenialReason(what: 'Speak' | 'Video', serverId: string): string | null {
  const userId = useAuth.getState().user?.id;
  const member = getServerLists(serverId).members?.find(({ id }) => id === userId);
  const isGranted = (permissions: number) => hasPermission(permissions, Permission[what]);
  if (!member || member.isOwner || isGranted(member.permissions)) return null;
  // If a role grants the permission but the member doesn't have it, a timeout has taken it away.
  if (member.roles.some(role => isGranted(role.permissions))) return "you're timed out in this server.";
  return what === 'Speak'
    ? "you don't have permission to speak in this channel."
    : "you don't have permission to share video in this channel.";
}

const isUnmuted = ({ channelId, muted }: VoiceState) => channelId !== null && !muted;

/**
 * Mutes the user in voice channels where they aren't allowed to speak, turns off their camera and screen where they can't
 * show them, and says why. Never turns anything on again.
 */
export function enforcePermissions(): () => void {
  let stopList: (() => void) | undefined;

  function enforce(): void {
    const voice = useVoice.getState();
    const { serverId, cameraOn, screenOn } = voice;
    if (serverId === null) return;
    const whyHidden = (cameraOn || screenOn) && getDenialReason('Video', serverId);
    if (whyHidden) {
      if (cameraOn) void voice.toggleCamera();
      if (screenOn) void voice.toggleScreen();
      voice.showNotice(`Your video was turned off: ${whyHidden}`);
    }
    const whySilent = isUnmuted(voice) && getDenialReason('Speak', serverId);
    if (whySilent) {
      voice.toggleMute();
      voice.showNotice(`You were muted: ${whySilent}`);
    }
  }

  async function reloadAndEnforce(serverId: string): Promise<void> {
    await reloadLists(serverId, 'members');
    enforce();
  }

  const stop = combineStops([
    useVoice.subscribe((now, before) => {
      const { serverId } = now;
      const isElsewhere = serverId !== before.serverId;
      if (isElsewhere) {
        stopList?.();
        stopList = serverId === null ? undefined : followList(serverId, 'members');
      }
      const wantsToSpeak = isUnmuted(now) && (isElsewhere || !isUnmuted(before));
      // There is no event for the end of a timeout, so the member list may be out of date.
      if (serverId !== null && wantsToSpeak && getDenialReason('Speak', serverId))
        void reloadAndEnforce(serverId);
    }),
    useServerLists.subscribe(({ byServer }, before) => {
      const serverId = useVoice.getState().serverId ?? '';
      if (byServer[serverId]?.members !== before.byServer[serverId]?.members) enforce();
    }),
  ]);
  return () => {
    stop();
    stopList?.();
  };
}
