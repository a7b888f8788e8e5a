import type { NavTarget } from '#contract/navTarget.ts';
import { together } from '../listeners.ts';
import { useSocial } from '../messages/social.ts';
import { desktopBridge } from '../platform/desktopBridge.ts';
import { listsOf, loadList } from '../servers/serverLists.ts';
import { useServers } from '../servers/servers.ts';
import { hear } from '../windowEvents.ts';
import { useNavigation, whereabouts } from './navigation.ts';
import { useRoom } from './room.ts';
import { isBuilt } from './screens.ts';

/** Both ids are optional: what is not named stays as it is. */
function goToChannel({ serverId, channelId }: NavTarget): void {
  const { loaded, servers } = useServers.getState();
  // An old notification may come from a server that the user has left.
  if (serverId && loaded && !servers.some(({ id }) => id === serverId)) return;
  const { showServer, showChannel, settle } = useNavigation.getState();
  if (serverId) showServer(serverId);
  if (channelId) showChannel(channelId);
  const { currentId } = useServers.getState();
  if (currentId === null) return;
  // The channel may be gone, or so new that only a fresh list holds it.
  void loadList(currentId, 'channels').then(() => {
    const { channels } = listsOf(currentId);
    if (channels && useServers.getState().currentId === currentId) settle(channels);
  });
}

function goToConversation({ conversationId }: NavTarget): void {
  if (!isBuilt('home')) return;
  useNavigation.setState({ homeView: true, mobileDetail: true });
  if (conversationId) void useSocial.getState().selectConvo(conversationId);
}

function goToFriendRequests(): void {
  if (!isBuilt('home')) return;
  const { requestNavigation } = useNavigation.getState();
  useNavigation.setState({
    homeView: true,
    section: 'friends',
    mobileDetail: true,
    requestNavigation: requestNavigation + 1,
  });
  void useSocial.getState().selectConvo(null);
}

/** Where a clicked notification leads. Calls and voice channels only bring the workspace up over an open 3D room. */
export function navigateTo(target: NavTarget): void {
  useRoom.getState().openTablet();
  if (target.type === 'channel') goToChannel(target);
  if (target.type === 'dm') goToConversation(target);
  if (target.type === 'friend-request') goToFriendRequests();
}

/** Where a push notification or a found message leads: into the call or the voice channel, too. */
export function followPush(target: NavTarget): void {
  const type = target.type === 'voice' ? 'channel' : target.type === 'call' ? 'dm' : target.type;
  navigateTo({ ...target, type });
  if (type === 'friend-request') void useSocial.getState().load();
}

/** Opens the direct conversation with that person. */
export async function openDmWith(userId: string): Promise<void> {
  const askedAt = whereabouts();
  const conversationId = await useSocial.getState().openDm(userId);
  if (whereabouts() !== askedAt) return;
  if (conversationId === null) {
    alert('Could not open this direct message. You must be friends or share a server.');
    return;
  }
  // It is selected already.
  goToConversation({ type: 'dm' });
  useNavigation.getState().closeDrawers();
}

/**
 * Follows every way in which the rest of the app asks to go somewhere. `uncover` clears away what would lie over it.
 * Gives the function that ends it.
 */
export function hearRequests(uncover: () => void): () => void {
  const goUncovered = (go: typeof navigateTo) => (target: NavTarget) => {
    // Whoever comes for a call wants to see that.
    if (target.type !== 'call') uncover();
    go(target);
  };
  const navigate = goUncovered(navigateTo);
  const follow = goUncovered(followPush);
  return together([
    desktopBridge().notifications?.onActivate?.(target => target && navigate(target)),
    hear('quorvel:open-target', ({ detail }) => navigate(detail)),
    hear('quorvel:push-nav', ({ detail }) => follow(detail)),
    hear('quorvel:open-dm', ({ detail }) => navigateTo({ type: 'dm', conversationId: detail })),
  ]);
}
