/*
 * Looks up the selected id in the current list of channels, so an id missing from that list gives
 * undefined.
 */
import type { Channel } from '#contract/places/servers.ts';
import { useCurrentList } from '../servers/serverLists.ts';
import { useNavigation } from './navigation.ts';

/** The channel in the main column. */
export function useSelectedChannel(): Channel | undefined {
  const channels = useCurrentList('channels');
  const selectedId = useNavigation(state => state.selectedChannelId);
  return channels.find(({ id }) => id === selectedId);
}
