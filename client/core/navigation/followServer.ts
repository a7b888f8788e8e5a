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
 * Keeps a channel of the current server selected, and makes the messages of its text channels arrive live. A channel that
 * was joined once stays live, even when the user opens another server. Returns a function that stops it.
 */
export function followServer(): () => void {
  let stopList: (() => void) | undefined;
  let joined: readonly Channel[] | undefined;
  const joinedForMentions = new Set<string>();
  const enqueue = createQueue();
  /** The selected channel as it last was in its server's list. */
  let lastSelected: Channel | undefined;

  function updateLastSelected(): Channel | undefined {
    const { selectedChannelId } = useNavigation.getState();
    const { channels } = getServerLists(useServers.getState().currentId);
    const selected = channels?.find(({ id }) => id === selectedChannelId);
    lastSelected = selected ?? lastSelected;
    return selected;
  }

  /** Shows that the selected channel was deleted, maybe with its server. */
  function showRemoved(chatId: string | null, last: Channel | undefined, server?: Partial<Server>): void {
    // At Home, the channel wasn't on screen.
    if (useNavigation.getState().homeView) return;
    const channel = last?.id === chatId ? last : undefined;
    const channelName = channel?.type === 'Text' ? `#${channel.name}` : channel?.name;
    showToast(server ? getRemovedToast('server', server.name) : getRemovedToast('channel', channelName));
  }

  /** Runs in the same step as a change of the channel list, so that the new list never shows with the old selection. */
  function updateSelection(): void {
    const { currentId } = useServers.getState();
    const { channels } = getServerLists(currentId);
    if (currentId === null || !channels) return;
    const { selectedChannelId: wantedId, selectValidChannel } = useNavigation.getState();
    const last = lastSelected;
    // A channel that is missing from an outdated list may be new. Only an up-to-date list can deselect it.
    if (wantedId === null || isFresh(currentId, 'channels')) selectValidChannel(channels);
    const { selectedChannelId } = useNavigation.getState();
    if (wantedId !== null && selectedChannelId !== wantedId) showRemoved(wantedId, last);
    const selected = updateLastSelected();
    // The messages start loading before the channel's view is drawn.
    if (selected?.type === 'Text') void useChat.getState().loadHistory(selected.id);
  }

  function joinTextChannels(): void {
    const { channels } = getServerLists(useServers.getState().currentId);
    if (!channels || channels === joined) return;
    joined = channels;
    for (const { id, type } of channels) if (type === 'Text') void useChat.getState().join(id);
  }

  /**
   * For channels that aren't joined, the server reports new messages without saying if they mention the user. So with
   * notifications for mentions only, all channels are joined, one after the other: there may be hundreds, and the user's
   * own requests must not wait for them.
   */
  function joinForMentions(): void {
    if (!useSettings.getState().notifyMentionsOnly) return;
    for (const { channels = [] } of Object.values(useServerLists.getState().byServer)) {
      for (const { id, type } of channels) {
        if (type !== 'Text' || joinedForMentions.has(id)) continue;
        joinedForMentions.add(id);
        void enqueue(() => useChat.getState().join(id));
      }
    }
  }

  function follow(): void {
    updateSelection();
    joinTextChannels();
    joinForMentions();
  }

  /** Shows the current server. Its channel list from an earlier visit is shown until the new one has loaded. */
  function enter(): void {
    const { currentId } = useServers.getState();
    useNavigation.setState({ selectedChannelId: null });
    // The dialog shows the events of the previous server.
    closeDialog('events');
    follow();
    stopList?.();
    stopList = currentId === null ? undefined : followList(currentId, 'channels');
  }

  const stop = combineStops([
    useServers.subscribe((now, before) => {
      if (now.currentId === before.currentId) return;
      const isPrevious = ({ id }: Pick<Server, 'id'>) => id === before.currentId;
      if (before.currentId !== null && now.loaded && !now.servers.some(isPrevious)) {
        showRemoved(
          useNavigation.getState().selectedChannelId,
          lastSelected,
          before.servers.find(isPrevious) ?? {},
        );
        useNavigation.setState({ isMoved: true });
      }
      enter();
    }),
    useNavigation.subscribe(({ homeView, isMoved, selectedChannelId }, before) => {
      updateLastSelected();
      if (homeView !== before.homeView || selectedChannelId !== before.selectedChannelId) {
        // Both dialogs belong to the channel in which they were opened.
        closeDialog('thread');
        closeDialog('chatTools');
      }
      // Someone who leaves for Home and returns has chosen to be in the channel, so they no longer count as moved there.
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
