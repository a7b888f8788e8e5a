import { flag, oneOf, orNull, record, text, validOr } from '#rules/checks.ts';
import { useSocial } from '../messages/social.ts';
import { takeReloadedHere } from '../platform/reloadNeeded.ts';
import { getSignedInUserId } from '../requests/session/signedInUser.ts';
import { getServerLists } from '../servers/serverLists.ts';
import { useServers } from '../servers/servers.ts';
import { consumeSaved, parseStored, saveForNextPage } from '../storage/storage.ts';
import { navigateTo } from './goTo.ts';
import { useNavigation } from './navigation.ts';

const KEY = 'quorvel:leftAt';

const place = record({
  userId: text(),
  section: oneOf('hub', 'friends', 'bots', 'games', 'watch'),
  mobileDetail: flag,
  conversationId: orNull(text()),
  serverId: orNull(text()),
  channelId: orNull(text()),
});

function leavePlace(): void {
  const { homeView, section, mobileDetail, selectedChannelId } = useNavigation.getState();
  const serverId = homeView ? null : useServers.getState().currentId;
  const channel = getServerLists(serverId).channels?.find(({ id }) => id === selectedChannelId);
  const left = {
    userId: getSignedInUserId(),
    section,
    mobileDetail,
    serverId,
    conversationId: homeView ? useSocial.getState().activeId : null,
    // Opening a voice channel joins it, which only a person may do.
    channelId: channel?.type === 'Text' ? channel.id : null,
  };
  saveForNextPage(KEY, JSON.stringify(left));
}

/** After `reloadHere`, opens the screen where the user was. Every other start is at Home. Returns a function that stops this. */
export function restoreScreenAfterReload(): () => void {
  const left = validOr(place, parseStored(consumeSaved(KEY)), null);
  if (takeReloadedHere() && left?.userId === getSignedInUserId()) {
    const { section, mobileDetail, conversationId, serverId, channelId } = left;
    useNavigation.setState({ section, mobileDetail });
    if (serverId) navigateTo({ type: 'channel', serverId, channelId: channelId ?? undefined });
    else if (conversationId) navigateTo({ type: 'dm', conversationId });
  }
  window.addEventListener('pagehide', leavePlace);
  return () => window.removeEventListener('pagehide', leavePlace);
}
