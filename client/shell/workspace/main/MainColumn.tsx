import { Hash } from 'lucide-react';
import { useEffect } from 'react';
import { useChat } from '../../../core/live/chat.ts';
import { useNavigation } from '../state/navigation.ts';
import { useCurrentList } from '../state/serverLists.ts';
import { ChannelBody } from './ChannelBody.tsx';

export function MainColumn() {
  const channels = useCurrentList('channels');
  const selectedId = useNavigation(state => state.selectedChannelId);
  const channel = channels.find(({ id }) => id === selectedId);
  const textChannelId = channel?.type === 'Text' ? channel.id : null;
  useEffect(() => useChat.getState().setActiveChannel(textChannelId), [textChannelId]);
  return (
    <main className="sheet main">
      <header className="colhead">
        {channel && <Hash className="glyph" />}
        <h1 className="h cut">{channel?.name ?? 'Select a channel'}</h1>
        {channel?.topic && <span className="topic cut grow">{channel.topic}</span>}
      </header>
      {channel && <ChannelBody channel={channel} />}
    </main>
  );
}
