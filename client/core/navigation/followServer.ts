import type { Channel, Server } from '#contract/places/servers.ts';
import { createQueue } from '../async.ts';
import { combineStops } from '../listeners.ts';
import { useChat } from '../messages/chat.ts';
import { getRemovedToast, showToast } from '../notifications/toastMessage.ts';
import { followList, getServerLists, isFresh, useServerLists } from '../servers/serverLists.ts';
import { useServers } from '../servers/servers.ts';
import { useSettings } from '../settings/settings.ts';
import { useNavigation } from './navigation.ts';
import { closeDialog } from './screens.ts';

/**
 * Keeps a channel of the current server selected, and has the messages of its text channels arrive live. No channel is
 * left again: those of every server that was visited stay live. Gives the function that ends it.
 */
export function followServer(): () => void {
  let stopList: (() => void) | undefined;
  let joined: readonly Channel[] | undefined;
  const joinedForMentions = new Set<string>();
  const oneByOne = createQueue();
  /** The selected channel as its server's list had it last. */
  let seen: Channel | undefined;

  function lookAtSelected(): Channel | undefined {
    const { selectedChannelId } = useNavigation.getState();
    const { channels } = getServerLists(useServers.getState().currentId);
    const selected = channels?.find(({ id }) => id === selectedChannelId);
    seen = selected ?? seen;
    return selected;
  }

  /** The selected channel is gone, maybe with its server. What was written there can still be saved. */
  function showRemoved(chatId: string | null, last = seen, server?: Partial<Server>): void {
    const channel = last?.id === chatId ? last : undefined;
    // Why one is no longer in a voice channel is told there.
    if (channel?.type === 'Voice') return;
    // At Home the channel was not on screen. Unsent words in it are told of elsewhere.
    if (useNavigation.getState().homeView) return;
    const news = server
      ? getRemovedToast('server', server.name)
      : getRemovedToast('channel', channel && `#${channel.name}`);
    showToast({ ...news, chatId });
  }

  /** In the same moment as the list, so that no picture shows the one without the other. */
  function settleSelection(): void {
    const { currentId } = useServers.getState();
    const { channels } = getServerLists(currentId);
    if (currentId === null || !channels) return;
    const { selectedChannelId: wantedId, settle } = useNavigation.getState();
    const last = seen;
    // A channel that an old list lacks may be new: only a fresh one takes it away.
    if (wantedId === null || isFresh(currentId, 'channels')) settle(channels);
    const { selectedChannelId } = useNavigation.getState();
    if (wantedId !== null && selectedChannelId !== wantedId) showRemoved(wantedId, last);
    const selected = lookAtSelected();
    // Its messages are on their way while its view is being drawn.
    if (selected?.type === 'Text') void useChat.getState().loadHistory(selected.id);
  }

  function joinTextChannels(): void {
    const { channels } = getServerLists(useServers.getState().currentId);
    if (!channels || channels === joined) return;
    joined = channels;
    for (const { id, type } of channels) if (type === 'Text') void useChat.getState().join(id);
  }

  /**
   * Of a channel that is not joined one only hears that something was said. Who wants to be told of mentions alone would not be
   * told of those. One after the other: there may be hundreds, and the user's own calls must not wait for them.
   */
  function joinForMentions(): void {
    if (!useSettings.getState().notifyMentionsOnly) return;
    for (const { channels = [] } of Object.values(useServerLists.getState().byServer)) {
      for (const { id, type } of channels) {
        if (type !== 'Text' || joinedForMentions.has(id)) continue;
        joinedForMentions.add(id);
        void oneByOne(() => useChat.getState().join(id));
      }
    }
  }

  function follow(): void {
    settleSelection();
    joinTextChannels();
    joinForMentions();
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
  }

  const stop = combineStops([
    useServers.subscribe((now, before) => {
      if (now.currentId === before.currentId) return;
      const isThere = ({ id }: Pick<Server, 'id'>) => id === before.currentId;
      if (before.currentId !== null && now.loaded && !now.servers.some(isThere)) {
        showRemoved(useNavigation.getState().selectedChannelId, seen, before.servers.find(isThere) ?? {});
        useNavigation.setState({ isMoved: true });
      }
      enter();
    }),
    useNavigation.subscribe(({ homeView, isMoved, selectedChannelId }, before) => {
      lookAtSelected();
      if (homeView !== before.homeView || selectedChannelId !== before.selectedChannelId) {
        // They belong to the channel that they were opened in.
        closeDialog('thread');
        closeDialog('chatTools');
      }
      // The user has chosen to come back from Home, so they were not moved.
      if (homeView && isMoved) useNavigation.setState({ isMoved: false });
    }),
    useServerLists.subscribe(follow),
    useSettings.subscribe(joinForMentions),
    useChat.subscribe(({ ready }, before) => {
      if (ready !== before.ready) follow();
    }),
    () => stopList?.(),
    () => showToast(null),
  ]);
  enter();
  return stop;
}
