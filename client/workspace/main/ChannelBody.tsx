/*
 * Gives the chat view the signed-in user and the current server's members by id, and renders
 * nothing without a user.
 */
import { ChannelView } from '#chat/table/ChannelView.tsx';
import type { Channel } from '#contract/places/servers.ts';
import { membersById, useCurrentList } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';

/** What stands in a text channel. */
export function ChannelBody({ channel }: { channel: Channel }) {
  const user = useAuth(state => state.user);
  const usersById = membersById(useCurrentList('members'));
  if (!user) return null;
  // The key remounts the view for another channel, so no state carries over.
  return <ChannelView key={channel.id} channel={channel} currentUser={user} usersById={usersById} />;
}
