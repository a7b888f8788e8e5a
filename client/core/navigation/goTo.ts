import type { NavTarget } from '#contract/navTarget.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { createLatestCheck } from '../async.ts';
import { combineStops } from '../listeners.ts';
import type { createSharedData } from '../loading/sharedData.ts';
import { conversations, openDm } from '../messages/conversations.ts';
import { useSocial } from '../messages/social.ts';
import { consumePendingPush } from '../notifications/pushTarget.ts';
import { getRemovedToast, showToast } from '../notifications/toastMessage.ts';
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
import { trackLocation } from './trackLocation.ts';

/**
 * Shows that the target was deleted. If its list could not be loaded, the target may still exist, so
 * the error is shown instead.
 */
const showRemoved = (what: Parameters<typeof getRemovedToast>[0], error: string): void =>
  showToast(error ? { title: `Could not open that ${what}`, text: error } : getRemovedToast(what));

type Destination = {
  readonly what: 'conversation' | 'server';
  readonly id: string;
  readonly list: Pick<
    ReturnType<typeof createSharedData<readonly { readonly id: string }[]>>,
    'now' | 'reload' | 'store'
  >;
};

/**
 * Opens the target of a link or notification. If the list doesn't contain it, the list is loaded again, because the target
 * may be new. If the target was deleted, the user stays where they are and sees a toast.
 */
async function openListed({ what, id, list }: Destination, go: () => void): Promise<void> {
  const isListed = () => list.now()?.some(one => one.id === id);
  if (!isListed()) {
    const isStillHere = trackLocation();
    await list.reload();
    if (!isStillHere()) return;
    // If there is no list yet, opens the target anyway. Its screen waits for the list, too.
    if (isListed() === false) return showRemoved(what, list.store.getState().error);
  }
  go();
}

export const enterServer = (serverId: string, next: () => void): Promise<void> =>
  openListed({ what: 'server', id: serverId, list: serverList }, () => {
    useNavigation.getState().showServer(serverId);
    next();
  });

/** Shows a channel whose server isn't known. Finds the server by loading the channels of all servers. */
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

/** Selects a channel. If the list doesn't contain it, the channel may be new or deleted, so the list is loaded again. */
function showListed(channelId: string): void {
  useNavigation.getState().showChannel(channelId);
  const { currentId } = useServers.getState();
  const { channels } = getServerLists(currentId);
  if (currentId !== null && channels && !channels.some(({ id }) => id === channelId))
    void reloadLists(currentId, 'channels');
}

/** Without a channel, the selected one stays. Without a server, the channel's server is opened. */
function goToChannel({ channelId = '', serverId = findServerOfChannel(channelId) }: NavTarget): void {
  const show = () => {
    if (!channelId) return;
    showListed(channelId);
    queueMicrotask(() => emitWindowEvent('quorvel:write-on'));
  };
  if (serverId) void enterServer(serverId, show);
  else if (channelId) void findChannel(channelId, show);
}

/**
 * Selects the conversation at Home. Phones switch from the list to the conversation, because new messages behind the
 * list would count as read.
 */
export function openConversation(id: string): void {
  useNavigation.setState({ mobileDetail: true });
  void useSocial.getState().selectConvo(id);
}

function goToConversation(id: string | undefined): void {
  const showHome = () => useNavigation.setState({ homeView: true, mobileDetail: true });
  if (!id) showHome();
  else
    void openListed({ what: 'conversation', id, list: conversations }, () => {
      showHome();
      openConversation(id);
      // If the conversation was already open, its field gets the focus. Behind a 3D room, this works only after the
      // change above is on screen.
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

/**
 * Opens the target of a clicked notification. For calls and voice channels, this only shows the
 * workspace over an open 3D room.
 */
export function navigateTo(target: NavTarget): void {
  useRoom.getState().openTablet();
  if (target.type === 'channel') goToChannel(target);
  if (target.type === 'dm') goToConversation(target.conversationId);
  if (target.type === 'friend-request') goToFriendRequests();
}

/**
 * Opens the target of a push notification or search result: for a call, its conversation, and for a voice
 * channel, the channel itself.
 */
export function openPushTarget(target: NavTarget): void {
  const type = target.type === 'voice' ? 'channel' : target.type === 'call' ? 'dm' : target.type;
  navigateTo({ ...target, type });
  if (type === 'friend-request') void friendRequests.reload();
}

const startOpening = createLatestCheck();

/**
 * Returns the id of the direct conversation with this person. Returns null if there is none, or if the user has moved on or
 * clicked another person in the meantime.
 */
async function openDmIfStillHere(userId: string): Promise<string | null> {
  const [isLatest, isHere] = [startOpening(), trackLocation()];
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

export async function openDmWith(userId: string): Promise<void> {
  const conversationId = await openDmIfStillHere(userId);
  if (conversationId === null) return;
  goToConversation(conversationId);
  useNavigation.getState().closeDrawers();
}

/** Opens the conversation with this person and calls them there. */
export async function callPerson(other: PublicUser, { video }: { readonly video: boolean }): Promise<void> {
  const conversationId = await openDmIfStillHere(other.id);
  if (conversationId === null) return;
  openConversation(conversationId);
  useDirectCalls.getState().start?.({ conversationId, other, video });
}

/**
 * Opens a target whenever another part of the app requests it. `uncover` closes everything that would cover the target.
 * Returns a function that stops this.
 */
export function subscribeNavigation(uncover: () => void): () => void {
  const uncoverFirst = (go: typeof navigateTo) => (target: NavTarget) => {
    // For a call, nothing is closed, because the call itself may be what covers the page.
    if (target.type !== 'call') uncover();
    go(target);
  };
  const navigate = uncoverFirst(navigateTo);
  const openPush = uncoverFirst(openPushTarget);
  const tappedPush = consumePendingPush();
  if (tappedPush) openPush(tappedPush);
  return combineStops([
    getDesktopBridge().notifications?.onActivate?.(target => target && navigate(target)),
    subscribeWindowEvent('quorvel:open-target', ({ detail }) => navigate(detail)),
    subscribeWindowEvent('quorvel:push-nav', event => {
      event.preventDefault();
      openPush(event.detail);
    }),
    subscribeWindowEvent('quorvel:open-dm', ({ detail }) =>
      navigateTo({ type: 'dm', conversationId: detail }),
    ),
  ]);
}
