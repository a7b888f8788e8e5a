/*
 * Looks the selected id up in the current server's channels. It gives undefined for an id that is
 * not in the list, and for a voice channel while no voice screen is registered.
 */
import type { Channel } from '../../../../contract/places/servers.ts';
import { screens } from '../screens.ts';
import { useCurrentList } from '../servers/serverLists.ts';
import { useNavigation } from './navigation.ts';

/** The channel in the main column. */
export function useSelectedChannel(): Channel | undefined {
  const channels = useCurrentList('channels');
  const selectedId = useNavigation(state => state.selectedChannelId);
  const channel = channels.find(({ id }) => id === selectedId);
  return channel?.type === 'Voice' && !screens.Voice ? undefined : channel;
}
