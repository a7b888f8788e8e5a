import { useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { ChannelChat } from '#chat/ChannelChat.tsx';
import type { Channel } from '#contract/places/servers.ts';
import { useChat } from '#core/messages/chat.ts';
import { useCurrentList } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';

/** The messages of a text channel. Whoever types renders this alone, not the columns around it. */
export function ChannelBody({ channel }: { channel: Channel }) {
  const user = useAuth(state => state.user);
  const members = useCurrentList('members');
  const usersById = useMemo(() => new Map(members.map(member => [member.id, member])), [members]);
  const typingNames = useChat(
    useShallow(({ typing }) =>
      (typing[channel.id] ?? [])
        .filter(id => id !== user?.id)
        .map(id => usersById.get(id)?.displayName ?? 'Someone'),
    ),
  );
  if (!user) return null;
  return (
    <ChannelChat
      key={channel.id}
      channel={channel}
      currentUser={user}
      typingNames={typingNames}
      usersById={usersById}
    />
  );
}
