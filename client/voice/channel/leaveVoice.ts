import { openDialog } from '#core/navigation/screens.ts';
import { events } from '#core/servers/events.ts';
import { getPermissions } from '#core/servers/permissions.ts';
import { getServerLists } from '#core/servers/serverLists.ts';
import { useServers } from '#core/servers/servers.ts';
import { useAuth } from '#core/session/auth.ts';
import { useVoice } from '../stores/voice.ts';

/** Returns the event that is taking place in the joined channel, if the user has permission to end it. */
function findEventToEnd() {
  const { channelId } = useVoice.getState();
  const event = events.now()?.find(one => one.status === 'Active' && one.channelId === channelId);
  const server = useServers.getState().servers.find(({ id }) => id === event?.serverId);
  const userId = useAuth.getState().user?.id;
  if (!event || !server || !userId) return undefined;
  const { canManageEvents } = getPermissions(server, getServerLists(server.id).members ?? [], userId);
  return event.creator.id === userId || canManageEvents ? event : undefined;
}

/** Leaves the voice channel. Users who can end the event there are first asked whether they want to. */
export async function requestLeaveVoice(): Promise<void> {
  const event = findEventToEnd();
  if (event) openDialog('leaveEvent', { event });
  else await useVoice.getState().leave();
}
