import { useMemo } from 'react';
import { ChannelChat } from '#chat/ChannelChat.tsx';
import type { Channel } from '#contract/places/servers.ts';
import { useCurrentList } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';

/** The messages of a text channel. */
export function ChannelBody({ channel }: { channel: Channel }) {
  const user = useAuth(state => state.user);
  const members = useCurrentList('members');
  const usersById = useMemo(() => new Map(members.map(member => [member.id, member])), [members]);
  if (!user) return null;
  return <ChannelChat key={channel.id} channel={channel} currentUser={user} usersById={usersById} />;
}
