import { ChannelView } from '#chat/channelTable/ChannelView.tsx';
import type { Channel } from '#contract/places/servers.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { getScreen } from '#core/navigation/screens.ts';
import { useSelectedChannel } from '#core/navigation/selectedChannel.ts';
import { membersById, useCurrentList, useIsServerKnown } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { ContainedColumn } from '#ui/notices/ContainedColumn.tsx';
import { VoiceElsewhere } from '#voice/Elsewhere.tsx';
import { ColumnHeader } from './ColumnHeader.tsx';

const EmptyState = lazyComponent(() => import('./EmptyState.tsx'), 'soon');

export default function MainColumn() {
  const channel = useSelectedChannel();
  const isKnown = useIsServerKnown();
  // True while the requested channel isn't in the loaded list, which may be older than the channel.
  const isLoading = useNavigation(({ selectedChannelId }) => selectedChannelId !== null) && !channel;
  const Voice = getScreen('voice');
  return (
    <main className="sheet main">
      <ColumnHeader channel={channel} />
      <VoiceElsewhere />
      {/* The header is outside, so that its button for the list of channels still works if the channel can't be rendered. */}
      <ContainedColumn record={channel?.id}>
        {!channel && !isLoading && isKnown && <EmptyState />}
        {channel?.type === 'Text' && <TextChannel key={channel.id} channel={channel} />}
        {channel?.type === 'Voice' && <Voice channel={channel} />}
      </ContainedColumn>
    </main>
  );
}

function TextChannel({ channel }: { channel: Channel }) {
  const user = useAuth(state => state.user);
  const usersById = membersById(useCurrentList('members'));
  return user && <ChannelView channel={channel} currentUser={user} usersById={usersById} />;
}
