import type { NavTarget } from '#contract/navTarget.ts';
import type { PublicUser } from '#contract/people/session.ts';
import type { createSharedData } from '../asking/sharedData.ts';
import { createLatestCheck } from '../async.ts';
import { combineStops } from '../listeners.ts';
import { conversations, openDm } from '../messages/conversations.ts';
import { useSocial } from '../messages/social.ts';
import { consumePendingPush } from '../notifications/pushTarget.ts';
import { getRemovedToast, showToast, type ToastTarget } from '../notifications/toastMessage.ts';
import { emitWindowEvent, subscribeWindowEvent } from '../page/windowEvents.ts';
import { useDirectCalls } from '../people/directCalls.ts';
import { friendRequests } from '../people/friends.ts';
import { getDesktopBridge } from '../platform/desktopBridge.ts';
import { getFailureText, isRefused, UNREACHABLE_TEXT } from '../requests/failure.ts';
import { loadMissingRooms } from '../servers/liveRooms.ts';
import {
  findServerOfChannel,
  getServerLists,
  invalidateLists,
  isFresh,
  reloadLists,
} from '../servers/serverLists.ts';
import { serverList, useServers } from '../servers/servers.ts';
import { useNavigation } from './navigation.ts';
import { useRoom } from './room.ts';
import { openDialog } from './screens.ts';
import { trackLocation } from './trackLocation.ts';

/** Without an answer, nobody knows whether it is gone. */
const showRemoved = (what: Parameters<typeof getRemovedToast>[0], error: string): void =>
  error ? alert(error) : showToast(getRemovedToast(what));

type Place = {
  readonly what: 'conversation' | 'server';
  readonly id: string;
  readonly list: Pick<
    ReturnType<typeof createSharedData<readonly { readonly id: string }[]>>,
    'now' | 'reload' | 'store'
  >;
};

/**
 * Opens the target of a link or notification. A list that lacks it is loaded again, since the target may be new. If it is
 * gone, the user stays where they are, and is told.
 */
async function goWhereListed({ what, id, list }: Place, go: () => void): Promise<void> {
  const isListed = () => list.now()?.some(one => one.id === id);
  if (!isListed()) {
    const isStillHere = trackLocation();
    await list.reload();
    if (!isStillHere()) return;
    // Without a loaded list, the screen there waits for it, too.
    if (isListed() === false) return showRemoved(what, list.store.getState().error);
  }
  go();
}

export const enterServer = (serverId: string, goOn: () => void): Promise<void> =>
  goWhereListed({ what: 'server', id: serverId, list: serverList }, () => {
    useNavigation.getState().showServer(serverId);
    goOn();
  });

/** Where nobody has said in which server a channel is, it is looked for in all of them. */
async function findChannel(channelId: string, show: () => void): Promise<void> {
  const isStillHere = trackLocation();
  invalidateLists('channels');
  await loadMissingRooms();
  if (!isStillHere()) return;
  const serverId = findServerOfChannel(channelId);
  const areAllKnown = serverList.now()?.every(({ id }) => isFresh(id, 'channels'));
  if (serverId) await enterServer(serverId, show);
  else showRemoved('channel', areAllKnown ? '' : UNREACHABLE_TEXT);
}

/** The channel may be gone, or so new that only a fresh list holds it. */
function showListed(channelId: string): void {
  useNavigation.getState().showChannel(channelId);
  const { currentId } = useServers.getState();
  const { channels } = getServerLists(currentId);
  if (currentId !== null && channels && !channels.some(({ id }) => id === channelId))
    void reloadLists(currentId, 'channels');
}

/** Both ids are optional: what is not named stays as it is, or is where the channel belongs. */
function goToChannel({
  channelId = '',
  serverId = findServerOfChannel(channelId),
  thread,
}: ToastTarget): void {
  const show = () => {
    if (channelId) showListed(channelId);
    if (thread) openDialog('thread', { channelId, root: thread });
  };
  if (serverId) void enterServer(serverId, show);
  else if (channelId) void findChannel(channelId, show);
}

/** Chooses what the home view shows. Phones leave their list for it: behind that, nobody reads what comes. */
export function openConversation(id: string): void {
  useNavigation.setState({ mobileDetail: true });
  void useSocial.getState().selectConvo(id);
}

function goToConversation(id: string | undefined): void {
  const showHome = () => useNavigation.setState({ homeView: true, mobileDetail: true });
  if (!id) showHome();
  else
    void goWhereListed({ what: 'conversation', id, list: conversations }, () => {
      showHome();
      openConversation(id);
      // It may be open already. Behind a 3D room it takes no keys before what was just set is on screen.
      queueMicrotask(() => emitWindowEvent('quorvel:write-on'));
    });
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
export function navigateTo(target: ToastTarget): void {
  useRoom.getState().openTablet();
  if (target.type === 'channel') goToChannel(target);
  if (target.type === 'dm') goToConversation(target.conversationId);
  if (target.type === 'friend-request') goToFriendRequests();
}

/** Where a push notification or a found message leads: into the call or the voice channel, too. */
export function openPushTarget(target: NavTarget): void {
  const type = target.type === 'voice' ? 'channel' : target.type === 'call' ? 'dm' : target.type;
  navigateTo({ ...target, type });
  if (type === 'friend-request') void friendRequests.reload();
}

const pressPerson = createLatestCheck();

/**
 * The direct conversation with that person; null when there is none, or when the user has gone elsewhere or pressed another
 * one meanwhile.
 */
async function dmWith(userId: string): Promise<string | null> {
  const [isLatest, isHere] = [pressPerson(), trackLocation()];
  const isStillHere = () => isLatest() && isHere();
  try {
    const conversationId = await openDm(userId);
    return isStillHere() ? conversationId : null;
  } catch (failure) {
    const why = isRefused(failure) ? 'You must be friends or share a server.' : getFailureText(failure);
    if (isStillHere()) alert(`Could not open this direct message. ${why}`);
    return null;
  }
}

/** Opens the direct conversation with that person. */
export async function openDmWith(userId: string): Promise<void> {
  const conversationId = await dmWith(userId);
  if (conversationId === null) return;
  goToConversation(conversationId);
  useNavigation.getState().closeDrawers();
}

/** Opens the conversation with that person and calls them there. */
export async function callPerson(other: PublicUser, { video }: { readonly video: boolean }): Promise<void> {
  const conversationId = await dmWith(other.id);
  if (conversationId === null) return;
  openConversation(conversationId);
  useDirectCalls.getState().start?.({ conversationId, other, video });
}

/**
 * Follows every way in which the rest of the app asks to go somewhere. `closeOverlays` clears away what would lie over it.
 * Gives the function that ends it.
 */
export function subscribeNavigation(uncover: () => void): () => void {
  const goUncovered = (go: typeof navigateTo) => (target: NavTarget) => {
    // A call may itself be what covers the page.
    if (target.type !== 'call') uncover();
    go(target);
  };
  const navigate = goUncovered(navigateTo);
  const follow = goUncovered(openPushTarget);
  const pressed = consumePendingPush();
  if (pressed) follow(pressed);
  return combineStops([
    getDesktopBridge().notifications?.onActivate?.(target => target && navigate(target)),
    subscribeWindowEvent('quorvel:open-target', ({ detail }) => navigate(detail)),
    subscribeWindowEvent('quorvel:push-nav', event => {
      event.preventDefault();
      follow(event.detail);
    }),
    subscribeWindowEvent('quorvel:open-dm', ({ detail }) =>
      navigateTo({ type: 'dm', conversationId: detail }),
    ),
  ]);
}
