import { subscribeWake } from '../hub/chatHub.ts';
import { together } from '../listeners.ts';
import { useChat } from '../messages/chat.ts';
import { useNavigation } from '../navigation/navigation.ts';
import { useEvents } from './events.ts';
import { listsOf, loadMembers, loadServerLists, useServerLists } from './serverLists.ts';
import { useServers } from './servers.ts';

const currentId = () => useServers.getState().currentId;

function loadCurrent(): void {
  const serverId = currentId();
  if (serverId === null) return;
  void useEvents.getState().load(serverId);
  void loadServerLists(serverId);
}

function reloadMembers(): void {
  const serverId = currentId();
  if (serverId !== null && listsOf(serverId)) void loadMembers(serverId);
  // What is being loaded may already be out of date.
  else loadCurrent();
}

/** In the same moment as the lists, so that no picture shows the one without the other. */
function settleSelection(): void {
  const lists = listsOf(currentId());
  if (!lists) return;
  useNavigation.getState().settle(lists.channels);
  const { selectedChannelId } = useNavigation.getState();
  const selected = lists.channels.find(({ id }) => id === selectedChannelId);
  // Its messages are on their way while its view is being drawn.
  if (selected?.type === 'Text') void useChat.getState().loadHistory(selected.id);
}

/** The network is back, or somebody is: what could not be loaded may now come. */
function tryAgain(): void {
  if (useServerLists.getState().failedId !== null) loadCurrent();
}

/** Until the new lists are here, those of an earlier visit are shown. */
function enterCurrent(): void {
  useNavigation.setState({ selectedChannelId: null });
  settleSelection();
  loadCurrent();
}

/** Keeps the current server's lists loaded and a channel selected. Gives the function that ends it. */
export function followServer(): () => void {
  const stop = together([
    useServers.subscribe((now, before) => {
      if (now.currentId !== before.currentId) enterCurrent();
    }),
    useServerLists.subscribe(settleSelection),
    subscribeWake(tryAgain),
    useChat.subscribe((now, before) => {
      if (now.channelsVersion !== before.channelsVersion) loadCurrent();
      else if (now.membersVersion !== before.membersVersion) reloadMembers();
      else if (now.directoryVersion !== before.directoryVersion) reloadMembers();
    }),
  ]);
  enterCurrent();
  return stop;
}
