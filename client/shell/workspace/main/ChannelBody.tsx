/*
 * Gathers what the chat view needs from several stores: the signed-in user, the server's members
 * by id and the names of those typing. The chat view itself is loaded on demand and started afresh
 * for each channel.
 */
import { type ComponentType, useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import type { PublicUser, User } from '../../../../contract/people/session.ts';
import type { Channel } from '../../../../contract/places/servers.ts';
import { lazyComponent } from '../../../core/lazyComponent.ts';
import { useChat } from '../../../core/live/chat.ts';
import { useAuth } from '../../../core/session/auth.ts';
import { useCurrentList } from '../state/serverLists.ts';

type ChatProps = {
  readonly channel: Channel;
  readonly currentUser: User;
  readonly typingNames: readonly string[];
  readonly usersById: ReadonlyMap<string, PublicUser>;
  readonly onOpenSettings: () => void;
};

/**
 * The glob gives a record of loader functions keyed by path, and calling one fetches the file. If
 * no file matches, the record is empty instead of the build failing.
 */
const chatFiles = import.meta.glob<{ ChannelChat: ComponentType<ChatProps> }>(
  '../../../chat/ChannelChat.tsx',
);
const Chat = lazyComponent(async () => {
  const file = await chatFiles['../../../chat/ChannelChat.tsx']?.();
  // Without the file or its export, a component that draws nothing takes its place.
  return file?.ChannelChat ?? (() => null);
});

/** The messages of a text channel. Typing and new members render this alone, not the columns around it. */
export function ChannelBody({ channel }: { channel: Channel }) {
  const user = useAuth(state => state.user);
  const members = useCurrentList('members');
  const usersById = useMemo(() => new Map(members.map(member => [member.id, member])), [members]);
  // The selector builds a new array on each run, so the shallow comparison is what prevents a
  // render when the names are the same. If the user, Ann and a stranger to the member list are
  // typing, the result is Ann and Someone.
  const typingNames = useChat(
    useShallow(({ typing }) =>
      (typing[channel.id] ?? [])
        .filter(id => id !== user?.id)
        .map(id => usersById.get(id)?.displayName ?? 'Someone'),
    ),
  );
  if (!user) return null;
  return (
    <Chat
      key={channel.id}
      channel={channel}
      currentUser={user}
      typingNames={typingNames}
      usersById={usersById}
      onOpenSettings={() => undefined}
    />
  );
}
