/*
 * One channel in the sidebar list, with its unread count. Each selector narrows its store to this
 * channel's own value, so a message elsewhere does not render this row.
 */
import { Hash, Volume2 } from 'lucide-react';
import { memo } from 'react';
import type { Channel } from '../../../../contract/places/servers.ts';
import { useChat } from '../../../core/live/chat.ts';
import { useSettings } from '../../../core/preferences/settings.ts';
import { Count } from '../../../ui/marks/Count.tsx';
import { RowItem } from '../../../ui/rows/RowItem.tsx';
import { useNavigation } from '../state/navigation.ts';

export const ChannelRow = memo(function ChannelRow({ channel }: { channel: Channel }) {
  // The selection outlives a visit to the home view, so the view has to be checked too.
  const isCurrent = useNavigation(state => !state.homeView && state.selectedChannelId === channel.id);
  const isMuted = useSettings(state => state.mutedChannels.includes(channel.id));
  const unread = useChat(state => state.unread[channel.id] ?? 0);
  // Muting hides the count without clearing it: 5 unread show as 0 while muted, and as 5 again
  // afterwards if nothing was read.
  const counted = isMuted ? 0 : unread;
  return (
    <RowItem
      icon={channel.type === 'Text' ? <Hash /> : <Volume2 />}
      unread={counted > 0}
      muted={isMuted}
      aria-current={isCurrent ? 'page' : undefined}
      end={<Count n={counted} />}
      onClick={() => useNavigation.getState().showChannel(channel.id)}
    >
      {channel.name}
    </RowItem>
  );
});
