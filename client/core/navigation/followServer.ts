import type { Channel } from '#contract/places/servers.ts';
import { together } from '../listeners.ts';
import { useChat } from '../messages/chat.ts';
import { useEvents } from '../servers/events.ts';
import { followList, listsOf, useServerLists } from '../servers/serverLists.ts';
import { useServers } from '../servers/servers.ts';
import { useNavigation } from './navigation.ts';
import { closeDialog } from './screens.ts';

/** In the same moment as the list, so that no picture shows the one without the other. */
function settleSelection(channels: readonly Channel[]): void {
  useNavigation.getState().settle(channels);
  const { selectedChannelId } = useNavigation.getState();
  const selected = channels.find(({ id }) => id === selectedChannelId);
  // Its messages are on their way while its view is being drawn.
  if (selected?.type === 'Text') void useChat.getState().loadHistory(selected.id);
}

/**
 * Keeps a channel of the current server selected, and has the messages of its text channels arrive live. No channel is
 * left again: those of every server that was visited stay live. Gives the function that ends it.
 */
export function followServer(): () => void {
  let stopList: (() => void) | undefined;
  let joined: readonly Channel[] | undefined;

  function joinTextChannels(channels: readonly Channel[]): void {
    const { ready, join } = useChat.getState();
    if (!ready || channels === joined) return;
    joined = channels;
    for (const { id, type } of channels) if (type === 'Text') void join(id);
  }

  function follow(): void {
    const { channels } = listsOf(useServers.getState().currentId);
    if (!channels) return;
    settleSelection(channels);
    joinTextChannels(channels);
  }

  /** Until the new list is here, that of an earlier visit is shown. */
  function enter(): void {
    const { currentId } = useServers.getState();
    useNavigation.setState({ selectedChannelId: null });
    // It showed the other server's.
    closeDialog('events');
    follow();
    stopList?.();
    stopList = currentId === null ? undefined : followList(currentId, 'channels');
    if (currentId !== null) void useEvents.getState().load(currentId);
  }

  const stop = together([
    useServers.subscribe((now, before) => {
      if (now.currentId !== before.currentId) enter();
    }),
    useServerLists.subscribe(follow),
    useChat.subscribe(({ ready }, before) => {
      if (ready !== before.ready) follow();
    }),
    () => stopList?.(),
  ]);
  enter();
  return stop;
}
