import { useSocial } from '../messages/social.ts';
import { useServers } from '../servers/servers.ts';
import { useNavigation } from './navigation.ts';
import { useRoom } from './room.ts';
import { type DialogName, useOpenDialogs } from './screens.ts';

/** Returns what is on screen: a section or conversation at Home, or a server's channel, and the 3D room over it. */
function getLocation(dialog?: DialogName): readonly unknown[] {
  const { homeView, section, selectedChannelId } = useNavigation.getState();
  const inside = homeView
    ? [section, useSocial.getState().activeId]
    : [useServers.getState().currentId, selectedChannelId];
  return [homeView, ...inside, useRoom.getState().room?.id, dialog && useOpenDialogs.getState()[dialog]];
}

/**
 * Keeps a late response from taking the user away if they have moved on:
 *
 *   const isStillHere = trackLocation();   // before the request
 *   if (!isStillHere()) return;            // after it
 *
 * Closing `dialog` counts as moving on, too.
 */
export function trackLocation(dialog?: DialogName): () => boolean {
  const before = getLocation(dialog);
  return () => getLocation(dialog).every((part, index) => part === before[index]);
}
