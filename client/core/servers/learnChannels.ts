import { together } from '../listeners.ts';
import { useChat } from '../messages/chat.ts';
import { homeChannelsCache, loadHomeChannels } from './homeCaches.ts';
import { listsOf } from './serverLists.ts';
import { useServers } from './servers.ts';

/**
 * Tells the chat store whose every channel is, so that what was written in a server counts before the user has been
 * there. Waits for the live connection, since the first picture needs the requests more. Gives the function that ends it.
 */
export function learnChannels(): () => void {
  async function learn(): Promise<void> {
    const { ready, registerChannels } = useChat.getState();
    if (!ready) return;
    // Where the user has been, the lists that were shown have told.
    const ids = useServers
      .getState()
      .servers.map(({ id }) => id)
      .filter(id => !listsOf(id));
    await loadHomeChannels(ids);
    for (const serverId of ids) {
      const channels = homeChannelsCache.get(serverId) ?? [];
      registerChannels(
        serverId,
        channels.map(({ id }) => id),
      );
    }
  }
  return together([
    useServers.subscribe((now, before) => {
      if (now.servers !== before.servers) void learn();
    }),
    useChat.subscribe((now, before) => {
      if (now.ready !== before.ready) void learn();
    }),
  ]);
}
