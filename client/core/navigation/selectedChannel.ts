import type { Channel } from '#contract/places/servers.ts';
import { useCurrentList } from '../servers/serverLists.ts';
import { built } from './built.ts';
import { useNavigation } from './navigation.ts';

/** The channel in the main column. */
export function useSelectedChannel(): Channel | undefined {
  const channels = useCurrentList('channels');
  const selectedId = useNavigation(state => state.selectedChannelId);
  const channel = channels.find(({ id }) => id === selectedId);
  return channel?.type === 'Voice' && !built.voice ? undefined : channel;
}
