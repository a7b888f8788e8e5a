import { Permission } from '#contract/places/roles.ts';
import { together } from '#core/listeners.ts';
import { followList, listsOf, reloadLists, useServerLists } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { hasPermission } from '#rules/permissions.ts';
import { useVoice } from '../voice.ts';
import type { VoiceState } from '../voiceState.ts';

/** Why the user may not do that in this server's voice channels, as its list of members tells. */
function reasonAgainst(what: 'Speak' | 'Video', serverId: string): string | null {
  const userId = useAuth.getState().user?.id;
  const member = listsOf(serverId).members?.find(({ id }) => id === userId);
  const isGranted = (permissions: number) => hasPermission(permissions, Permission[what]);
  if (!member || member.isOwner || isGranted(member.permissions)) return null;
  // A right that a role grants and the member lacks was taken away by a time-out.
  if (member.roles.some(role => isGranted(role.permissions))) return 'you are in a time-out.';
  return what === 'Speak'
    ? 'you may not speak in this channel.'
    : 'you may not show anything in this channel.';
}

const isUnmuted = ({ channelId, muted }: VoiceState) => channelId !== null && !muted;

/**
 * Mutes the user in voice channels where they may not speak, ends the camera and screen that they may not show, and says
 * why. Nothing is turned on again by itself.
 */
export function followOwnRights(): () => void {
  let stopList: (() => void) | undefined;

  function obey(): void {
    const voice = useVoice.getState();
    const { serverId, cameraOn, screenOn } = voice;
    if (serverId === null) return;
    const whyHidden = (cameraOn || screenOn) && reasonAgainst('Video', serverId);
    if (whyHidden) {
      if (cameraOn) void voice.toggleCamera();
      if (screenOn) void voice.toggleScreen();
      voice.showNotice(`Nobody sees your camera or screen: ${whyHidden}`);
    }
    const whySilent = isUnmuted(voice) && reasonAgainst('Speak', serverId);
    if (whySilent) {
      voice.toggleMute();
      voice.showNotice(`You are muted: ${whySilent}`);
    }
  }

  async function obeyAnew(serverId: string): Promise<void> {
    await reloadLists(serverId, 'members');
    obey();
  }

  const stop = together([
    useVoice.subscribe((now, before) => {
      const { serverId } = now;
      const isElsewhere = serverId !== before.serverId;
      if (isElsewhere) {
        stopList?.();
        stopList = serverId === null ? undefined : followList(serverId, 'members');
      }
      const wantsToSpeak = isUnmuted(now) && (isElsewhere || !isUnmuted(before));
      // There is no event for the end of a time-out, so the list of members may be out of date.
      if (serverId !== null && wantsToSpeak && reasonAgainst('Speak', serverId)) void obeyAnew(serverId);
    }),
    useServerLists.subscribe(({ byServer }, before) => {
      const serverId = useVoice.getState().serverId ?? '';
      if (byServer[serverId]?.members !== before.byServer[serverId]?.members) obey();
    }),
  ]);
  return () => {
    stop();
    stopList?.();
  };
}
