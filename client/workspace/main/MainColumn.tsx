import { lazyComponent } from '#core/lazyComponent.ts';
import { screenOf } from '#core/navigation/screens.ts';
import { useSelectedChannel } from '#core/navigation/selectedChannel.ts';
import { useCurrentServer, useRights } from '#core/servers/currentServer.ts';
import { useCurrentList, useIsServerKnown } from '#core/servers/serverLists.ts';
import { VoiceElsewhere } from '#voice/Elsewhere.tsx';
import { ChannelBody } from './ChannelBody.tsx';
import { ColumnHeader } from './ColumnHeader.tsx';

const EmptyState = lazyComponent(() => import('./EmptyState.tsx'), 'soon');

/** The selected channel. */
export function MainColumn() {
  const channel = useSelectedChannel();
  const isKnown = useIsServerKnown();
  const Voice = screenOf('voice');
  return (
    <main className="sheet main">
      <ColumnHeader channel={channel} />
      <VoiceElsewhere />
      {!channel && isKnown && <NoChannel />}
      {channel?.type === 'Text' && <ChannelBody channel={channel} />}
      {channel?.type === 'Voice' && Voice && <Voice channel={channel} />}
    </main>
  );
}

function NoChannel() {
  const server = useCurrentServer();
  const channels = useCurrentList('channels');
  const isStaff = useRights()?.isStaff ?? false;
  return (
    <EmptyState
      hasServers={server !== undefined}
      hasChannels={channels.length > 0}
      isStaff={isStaff}
      serverName={server?.name}
    />
  );
}
