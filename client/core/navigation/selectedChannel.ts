import type { Channel } from '#contract/places/servers.ts';
import { useCurrentList } from '../servers/serverLists.ts';
import { useNavigation } from './navigation.ts';
import { isBuilt } from './screens.ts';

/** The channel in the main column. */
export function useSelectedChannel(): Channel | undefined {
  const channels = useCurrentList('channels');
  const selectedId = useNavigation(state => state.selectedChannelId);
  const channel = channels.find(({ id }) => id === selectedId);
  return channel?.type === 'Voice' && !isBuilt('voice') ? undefined : channel;
}
