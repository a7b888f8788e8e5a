/*
 * Decides what fills the main column: the messages of a text channel, the voice view, or an empty
 * state when nothing is selected. The column also reports which text channel is in view.
 */
import { useServers } from '../../../core/live/servers.ts';
import { screens } from '../screens.ts';
import { useAttention } from '../state/attention.ts';
import { useCurrentServer, useRights } from '../state/currentServer.ts';
import { useSelectedChannel } from '../state/selectedChannel.ts';
import { useAreListsKnown, useCurrentList } from '../state/serverLists.ts';
import { ChannelBody } from './ChannelBody.tsx';
import { ColumnHeader } from './ColumnHeader.tsx';
import { EmptyState } from './EmptyState.tsx';

/** The selected channel. */
export function MainColumn() {
  const channel = useSelectedChannel();
  // A voice channel has no messages to mark as seen, so it is passed as null.
  useAttention(channel?.type === 'Text' ? channel.id : null);
  const { Voice } = screens;
  return (
    <main className="sheet main">
      <ColumnHeader channel={channel} />
      {!channel && <NoChannel />}
      {channel?.type === 'Text' && <ChannelBody channel={channel} />}
      {channel?.type === 'Voice' && Voice && <Voice channel={channel} />}
    </main>
  );
}

/** Says nothing before it is known what is there. */
function NoChannel() {
  const server = useCurrentServer();
  const isLoaded = useServers(state => state.loaded);
  const areListsKnown = useAreListsKnown();
  const channels = useCurrentList('channels');
  const isStaff = useRights()?.isStaff ?? false;
  // With a server, its own lists must be known; without one, the list of servers must be. Before
  // that, an empty list could mean either nothing there or not loaded yet, and a wrong hint would
  // flash up.
  if (server ? !areListsKnown : !isLoaded) return null;
  return (
    <EmptyState
      hasServers={server !== undefined}
      hasChannels={channels.length > 0}
      isStaff={isStaff}
      serverName={server?.name}
    />
  );
}
