import type { Channel } from '#contract/places/servers.ts';
import { together } from '../listeners.ts';
import { useChat } from '../messages/chat.ts';
import { listsOf, useServerLists } from './serverLists.ts';
import { useServers } from './servers.ts';

/**
 * Has the messages of the current server's text channels arrive live, and tells the chat store whose channels they
 * are. No channel is left again: those of every server that was visited stay live. Gives the function that ends it.
 */
export function followTextChannels(): () => void {
  let joined: readonly Channel[] | undefined;

  function follow(): void {
    const serverId = useServers.getState().currentId;
    const channels = listsOf(serverId)?.channels;
    if (!serverId || !channels || channels === joined) return;
    const ids = channels.filter(({ type }) => type === 'Text').map(({ id }) => id);
    const { ready, registerChannels, join } = useChat.getState();
    registerChannels(serverId, ids);
    if (!ready) return;
    joined = channels;
    for (const id of ids) void join(id);
  }

  const stop = together([
    useServers.subscribe(follow),
    useServerLists.subscribe(follow),
    useChat.subscribe(({ ready }, before) => {
      if (ready !== before.ready) follow();
    }),
  ]);
  follow();
  return stop;
}
