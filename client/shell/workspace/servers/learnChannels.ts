import { useChat } from '../../../core/live/chat.ts';
import { homeChannelsCache, loadHomeChannels } from '../../../core/live/homeCaches.ts';
import { useServers } from '../../../core/live/servers.ts';

/**
 * Tells the chat store whose every channel is, so that what was written in a server counts before the user has been
 * there. Waits for the live connection, since the first picture needs the requests more. Gives the function that ends it.
 */
export function learnChannels(): () => void {
  async function learn(): Promise<void> {
    const { ready, registerChannels } = useChat.getState();
    const ids = useServers.getState().servers.map(({ id }) => id);
    if (!ready) return;
    await loadHomeChannels(ids);
    for (const serverId of ids) {
      const channels = homeChannelsCache.get(serverId) ?? [];
      registerChannels(
        serverId,
        channels.map(({ id }) => id),
      );
    }
  }
  const stops = [
    useServers.subscribe((now, before) => {
      if (now.servers !== before.servers) void learn();
    }),
    useChat.subscribe((now, before) => {
      if (now.ready !== before.ready) void learn();
    }),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}
