import { Permission } from '#contract/places/roles.ts';
import { together } from '#core/listeners.ts';
import { followList, listsOf, reloadLists, useServerLists } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { hasPermission } from '#rules/permissions.ts';
import { useVoice } from './voice.ts';
import type { VoiceState } from './voiceState.ts';

/** Why the user may not speak in this server's voice channels, as its list of members tells. */
function reasonForSilence(serverId: string): string | null {
  const userId = useAuth.getState().user?.id;
  const member = listsOf(serverId).members?.find(({ id }) => id === userId);
  const maySpeak = (permissions: number) => hasPermission(permissions, Permission.Speak);
  if (!member || member.isOwner || maySpeak(member.permissions)) return null;
  // What a role grants and the member lacks is withheld for a while.
  return member.roles.some(role => maySpeak(role.permissions))
    ? 'You are muted: you are in a time-out.'
    : 'You are muted: you may not speak in this channel.';
}

const isUnmuted = ({ channelId, muted }: VoiceState) => channelId !== null && !muted;

/** Mutes the user in voice channels where they may not speak, and says why. They unmute themselves when they may again. */
export function followRightToSpeak(): () => void {
  let stopList: (() => void) | undefined;

  function obey(): void {
    const voice = useVoice.getState();
    const reason = isUnmuted(voice) && voice.serverId !== null && reasonForSilence(voice.serverId);
    if (!reason) return;
    voice.toggleMute();
    voice.showNotice(reason);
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
      // Nobody tells when a time-out ends: what was known before may hold no more.
      if (serverId !== null && wantsToSpeak && reasonForSilence(serverId)) void obeyAnew(serverId);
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
