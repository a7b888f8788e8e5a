import { Permission } from '#contract/places/roles.ts';
import { listsOf, reloadLists } from '#core/servers/serverLists.ts';
import { serverList, useServers } from '#core/servers/servers.ts';
import { useAuth } from '#core/session/auth.ts';
import { hasPermission } from '#rules/permissions.ts';

/** A stay in a voice channel. A den has no server. */
type Stay = {
  readonly channelId: string | null;
  readonly channelName: string | null;
  readonly serverId: string | null;
};

const hasLeft = ({ channelName }: Stay, why: string) =>
  `You have left ${channelName ?? 'the voice channel'}: ${why}`;

/** Why nobody can stay there, as the lists of servers and channels tell. Null as long as it is there. */
export function reasonToGo(stay: Stay): string | null {
  const { channelId, serverId } = stay;
  if (serverId === null) return null;
  const { servers, loaded } = useServers.getState();
  if (loaded && !servers.some(({ id }) => id === serverId))
    return hasLeft(stay, 'its server was deleted, or you are no longer a member.');
  const { channels } = listsOf(serverId);
  if (channels && !channels.some(({ id }) => id === channelId))
    return hasLeft(stay, 'it was deleted, or you can no longer see it.');
  return null;
}

/** Why the server has ended the stay. Null when the user only went on in another window or on another device. */
export async function reasonOfServer(stay: Stay): Promise<string | null> {
  const { serverId } = stay;
  if (serverId === null) return null;
  // The events about changed servers and channels may come later.
  await serverList.reload();
  const isMember = useServers.getState().servers.some(({ id }) => id === serverId);
  if (isMember) await reloadLists(serverId, 'channels', 'members');
  const userId = useAuth.getState().user?.id;
  const member = listsOf(serverId).members?.find(({ id }) => id === userId);
  const mayTalk = !member || hasPermission(member.permissions, Permission.Connect);
  return reasonToGo(stay) ?? (mayTalk ? null : hasLeft(stay, 'you may no longer talk there.'));
}
