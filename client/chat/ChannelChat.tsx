/*
 * Shows the chat of a text channel by giving the general `Chat` a conversation and a set of texts,
 * options and components for channels. While it is open, it also loads the saved messages and
 * opens a thread when a window event asks for one in this channel.
 */
import { useEffect, useMemo, useState } from 'react';
import type { User } from '#contract/people/session.ts';
import type { Channel } from '#contract/places/servers.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { subscribeWindowEvent } from '#core/page/windowEvents.ts';
import { Chat } from './Chat.tsx';
import { Composer } from './composer/Composer.tsx';
import type { ConversationAppearance } from './conversationContext.ts';
import { formatSize } from './message/attachment/formatSize.ts';
import { JoinMessage } from './message/JoinMessage.tsx';
import { getChannelMessageActions } from './message/messageActions.ts';
import type { People } from './people.ts';
import { formatReactionNames, getAuthorName } from './people.ts';
import { useSavedMessages } from './saved/savedMessages.ts';

export const getChannelAppearance = ({
  name,
  backgroundUrl,
}: Pick<Channel, 'name' | 'backgroundUrl'>): ConversationAppearance => ({
  name: `#${name}`,
  chatName: name,
  placeholder: `Message #${name}`,
  historyStart: 'Beginning of channel history',
  emptyText: `This is the start of #${name}.`,
  backgroundUrl,
  hidesBlocked: true,
  isSideChat: false,
  keepsFileInEdit: false,
  hasBadges: true,
  hasMentions: true,
  hasDateTips: false,
  hasEmojiInTips: true,
  getReactionNames: formatReactionNames,
  // Only join messages have a component here; other types get null.
  getSystemMessage: systemType => (systemType === 'join' ? JoinMessage : null),
  writing: {
    Composer,
    attachLabel: 'Attach files (up to 1 GB)',
    mediaLabel: 'Emoji, GIFs & stickers',
    hasFileDetails: true,
    isStrictAboutFiles: false,
    isReplyAboveFiles: false,
    getRepliedName: getAuthorName,
  },
  actions: {
    hasQuickReactions: true,
    opensOnRightClick: false,
    copiesSelection: false,
    getMenuActions: getChannelMessageActions,
    separated: ['delete'],
    labels: {},
    reportKind: 'message',
  },
  files: {
    // Gives "📎 a.pdf" if the size is null. A size of 0 is still shown, because only null is left
    // out.
    getLabel: (name, size) => `📎 ${name}${size === null ? '' : ` · ${formatSize(size)}`}`,
    canBeCovered: () => true,
    getCard: () => null,
  },
});

export type ChannelChatProps = {
  readonly channel: Channel;
  readonly currentUser: User;
  readonly usersById: People;
};

/** The chat of a text channel. Its state belongs to one channel: use the channel's id as the `key`. */
export function ChannelChat({ channel, currentUser, usersById }: ChannelChatProps) {
  // Created on the first render and kept, so a new `channel` prop alone wouldn't switch the
  // conversation. A new `key` does, because it starts afresh.
  const [conversation] = useState(() => getChannelConversation(channel.id));
  const { name, backgroundUrl } = channel;
  // Depends on the two values rather than on `channel`, so that a new channel object with the same
  // name and background keeps the same appearance, and `Chat` keeps its context value.
  const appearance = useMemo(() => getChannelAppearance({ name, backgroundUrl }), [name, backgroundUrl]);
  useEffect(() => {
    // Load the list of saved messages, because the menu of a message offers either to save or to remove it.
    void useSavedMessages.getState().load();
    return subscribeWindowEvent('quorvel:open-thread', ({ detail: { channelId, messageId } }) => {
      // Read when the event arrives, so the effect needn't run again for each new message.
      // Requests for other channels and for messages that aren't loaded are ignored.
      const root = useChat.getState().messages[channelId]?.find(({ id }) => id === messageId);
      if (channelId === channel.id && root) openDialog('thread', { channelId, root });
    });
  }, [channel.id]);
  return (
    <Chat conversation={conversation} appearance={appearance} currentUser={currentUser} people={usersById} />
  );
}
