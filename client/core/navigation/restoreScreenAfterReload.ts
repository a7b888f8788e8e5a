/*
 * Carries the user's place in the app across a reload. The screen is written to storage whenever
 * the page is hidden, and read once at the next start. It is applied only if the app itself caused
 * the reload and the same user is still signed in. The target is opened through `navigateTo`, so
 * one that was deleted in the meantime ends in a toast.
 */
import { flag, oneOf, orNull, record, text, validOr } from '#rules/checks.ts';
import { useSocial } from '../messages/social.ts';
import { consumeReloadedHere } from '../platform/reloadNeeded.ts';
import { getSignedInUserId } from '../requests/session/signedInUser.ts';
import { getServerLists } from '../servers/serverLists.ts';
import { useServers } from '../servers/servers.ts';
import { consumeSaved, parseStored, saveForNextPage } from '../storage/storage.ts';
import { navigateTo } from './goTo.ts';
import { HOME_SECTIONS, useNavigation } from './navigation.ts';

const KEY = 'quorvel:leftAt';

const savedScreen = record({
  userId: text(),
  section: oneOf(...HOME_SECTIONS),
  mobileDetail: flag,
  conversationId: orNull(text()),
  serverId: orNull(text()),
  channelId: orNull(text()),
});

function saveScreen(): void {
  const { homeView, section, mobileDetail, selectedChannelId } = useNavigation.getState();
  // At Home the server is null, and in a server the conversation is null, so at most one of the
  // two is restored.
  const serverId = homeView ? null : useServers.getState().currentId;
  const channel = getServerLists(serverId).channels?.find(({ id }) => id === selectedChannelId);
  const saved = {
    userId: getSignedInUserId(),
    section,
    mobileDetail,
    serverId,
    conversationId: homeView ? useSocial.getState().activeId : null,
    // Voice channels aren't opened again, because that would join them, and only the user may do that.
    channelId: channel?.type === 'Text' ? channel.id : null,
  };
  saveForNextPage(KEY, JSON.stringify(saved));
}

/** After `reloadHere`, opens the screen where the user was. Every other start is at Home. Returns a function that stops this. */
export function restoreScreenAfterReload(): () => void {
  // Missing or malformed data becomes null, and nothing is restored.
  const saved = validOr(savedScreen, parseStored(consumeSaved(KEY)), null);
  if (consumeReloadedHere() && saved?.userId === getSignedInUserId()) {
    const { section, mobileDetail, conversationId, serverId, channelId } = saved;
    // This must come before `navigateTo`, which sets `mobileDetail` to true for a conversation and
    // would otherwise be overwritten.
    useNavigation.setState({ section, mobileDetail });
    if (serverId) navigateTo({ type: 'channel', serverId, channelId: channelId ?? undefined });
    else if (conversationId) navigateTo({ type: 'dm', conversationId });
  }
  window.addEventListener('pagehide', saveScreen);
  return () => window.removeEventListener('pagehide', saveScreen);
}
