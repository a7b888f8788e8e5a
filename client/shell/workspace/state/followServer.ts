import { useChat } from '../../../core/live/chat.ts';
import { useServers } from '../../../core/live/servers.ts';
import { useNavigation } from './navigation.ts';
import { listsOf, loadMembers, loadServerLists } from './serverLists.ts';

const currentId = () => useServers.getState().currentId;

async function loadCurrent(): Promise<void> {
  const serverId = currentId();
  if (serverId === null) return;
  const channels = await loadServerLists(serverId);
  if (channels && serverId === currentId()) useNavigation.getState().settle(channels);
}

/** Until the new lists are here, those of an earlier visit are shown. */
function enterCurrent(): void {
  useNavigation.setState({ selectedChannelId: null });
  useNavigation.getState().settle(listsOf(currentId())?.channels ?? []);
  void loadCurrent();
}

function reloadMembers(): void {
  const serverId = currentId();
  if (serverId !== null && listsOf(serverId)) void loadMembers(serverId);
  // What is being loaded may already be out of date.
  else void loadCurrent();
}

/** Keeps the current server's lists loaded. Gives the function that ends it. */
export function followServer(): () => void {
  const stopServers = useServers.subscribe((now, before) => {
    if (now.currentId !== before.currentId) enterCurrent();
  });
  const stopChanges = useChat.subscribe((now, before) => {
    if (now.channelsVersion !== before.channelsVersion) void loadCurrent();
    else if (now.membersVersion !== before.membersVersion) reloadMembers();
    else if (now.directoryVersion !== before.directoryVersion) reloadMembers();
  });
  enterCurrent();
  return () => {
    stopServers();
    stopChanges();
  };
}
