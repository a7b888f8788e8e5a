import type { NavTarget } from '#contract/navTarget.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { together } from '../listeners.ts';
import { useSocial } from '../messages/social.ts';
import { goneNews, tellNews } from '../notices/news.ts';
import { takeWaitingPush } from '../notices/pushTarget.ts';
import { useDirectCalls } from '../people/directCalls.ts';
import { friendRequests } from '../people/friends.ts';
import { desktopBridge } from '../platform/desktopBridge.ts';
import { failureText } from '../requests/failure.ts';
import { listsOf, reloadLists, serverOfChannel } from '../servers/serverLists.ts';
import { useServers } from '../servers/servers.ts';
import { hear } from '../windowEvents.ts';
import { useNavigation } from './navigation.ts';
import { useRoom } from './room.ts';
import { noteWhereabouts } from './whereabouts.ts';

/**
 * Goes on in a server that something old or new tells of: the user may have left it since, or joined it a moment ago, so
 * a list that lacks it is loaded afresh. Where it is gone they stay, and read so.
 */
export function enterServer(serverId: string, goOn: () => void): void {
  const { loaded, load } = useServers.getState();
  const isListed = () => useServers.getState().servers.some(({ id }) => id === serverId);
  const enter = () => {
    useNavigation.getState().showServer(serverId);
    goOn();
  };
  if (!loaded || isListed()) {
    enter();
    return;
  }
  const isStillHere = noteWhereabouts();
  load().then(
    () => {
      if (!isStillHere()) return;
      if (isListed()) enter();
      else tellNews(goneNews('server'));
    },
    failure => alert(failureText(failure)),
  );
}

/** The channel may be gone, or so new that only a fresh list holds it. */
function showListed(channelId: string): void {
  useNavigation.getState().showChannel(channelId);
  const { currentId } = useServers.getState();
  const { channels } = listsOf(currentId);
  if (currentId !== null && channels && !channels.some(({ id }) => id === channelId))
    void reloadLists(currentId, 'channels');
}

/** Both ids are optional: what is not named stays as it is, or is where the channel belongs. */
function goToChannel({ channelId, serverId = serverOfChannel(channelId ?? '') }: NavTarget): void {
  const goOn = () => channelId && showListed(channelId);
  if (serverId) enterServer(serverId, goOn);
  else goOn();
}

function goToConversation({ conversationId }: NavTarget): void {
  useNavigation.setState({ homeView: true, mobileDetail: true });
  if (conversationId) void useSocial.getState().selectConvo(conversationId);
}

function goToFriendRequests(): void {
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
  if (type === 'friend-request') void friendRequests.reload();
}

/** The direct conversation with that person; null when there is none, or when the user has gone elsewhere meanwhile. */
async function dmWith(userId: string): Promise<string | null> {
  const isStillHere = noteWhereabouts();
  const conversationId = await useSocial.getState().openDm(userId);
  if (!isStillHere()) return null;
  if (conversationId === null)
    alert('Could not open this direct message. You must be friends or share a server.');
  return conversationId;
}

/** Opens the direct conversation with that person. */
export async function openDmWith(userId: string): Promise<void> {
  const conversationId = await dmWith(userId);
  if (conversationId === null) return;
  goToConversation({ type: 'dm', conversationId });
  useNavigation.getState().closeDrawers();
}

/** Opens the conversation with that person and calls them there. */
export async function callPerson(other: PublicUser, { video }: { readonly video: boolean }): Promise<void> {
  const conversationId = await dmWith(other.id);
  if (conversationId === null) return;
  void useSocial.getState().selectConvo(conversationId);
  useDirectCalls.getState().start?.({ conversationId, other, video });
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
  const pressed = takeWaitingPush();
  if (pressed) follow(pressed);
  return together([
    desktopBridge().notifications?.onActivate?.(target => target && navigate(target)),
    hear('quorvel:open-target', ({ detail }) => navigate(detail)),
    hear('quorvel:push-nav', event => {
      event.preventDefault();
      follow(event.detail);
    }),
    hear('quorvel:open-dm', ({ detail }) => navigateTo({ type: 'dm', conversationId: detail })),
  ]);
}
