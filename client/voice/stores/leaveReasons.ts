import { Permission } from '#contract/places/roles.ts';
import { getServerLists, reloadLists } from '#core/servers/serverLists.ts';
import { serverList, useServers } from '#core/servers/servers.ts';
import { useAuth } from '#core/session/auth.ts';
import { hasPermission } from '#rules/permissions.ts';

/** A voice channel that the user has joined. A den has no server. */
type JoinedChannel = {
  readonly channelId: string | null;
  readonly channelName: string | null;
  readonly serverId: string | null;
};

const getLeaveText = ({ channelName }: JoinedChannel, why: string) =>
  `You were disconnected from ${channelName ?? 'the voice channel'}: ${why}`;

/**
 * Explains why the user can't stay in the channel, based on the lists of servers and channels. Returns null if they can.
 */
export function getLeaveReason(channel: JoinedChannel): string | null {
  const { channelId, serverId } = channel;
  if (serverId === null) return null;
  const { servers, loaded } = useServers.getState();
  if (loaded && !servers.some(({ id }) => id === serverId))
    return getLeaveText(channel, "its server was deleted, or you're no longer a member.");
  const { channels } = getServerLists(serverId);
  if (channels && !channels.some(({ id }) => id === channelId))
    return getLeaveText(channel, 'it was deleted, or you no longer have access.');
  return null;
}

/**
 * Explains why the server removed the user from the channel. Returns null if they only moved to another window or device.
 */
export async function getRemovalReason(channel: JoinedChannel): Promise<string | null> {
  const { serverId } = channel;
  if (serverId === null) return null;
  // The events about changed servers and channels may arrive later, so load the lists now.
  await serverList.reload();
  const isMember = useServers.getState().servers.some(({ id }) => id === serverId);
  if (isMember) await reloadLists(serverId, 'channels', 'members');
  const userId = useAuth.getState().user?.id;
  const member = getServerLists(serverId).members?.find(({ id }) => id === userId);
  const mayTalk = !member || hasPermission(member.permissions, Permission.Connect);
  return (
    getLeaveReason(channel) ??
    (mayTalk ? null : getLeaveText(channel, 'you no longer have permission to join it.'))
  );
}
