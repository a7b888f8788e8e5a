import type { ChannelMessage } from '#contract/talk/messages.ts';
import { useChat } from '#core/messages/chat.ts';
import { followPush } from '#core/navigation/goTo.ts';
import { serverOfChannel } from '#core/servers/serverLists.ts';

/** Opens the channel of a message that was found, and shows it there. */
export function jumpToChannelMessage(
  { id: messageId, channelId }: Pick<ChannelMessage, 'id' | 'channelId'>,
  fallbackServerId: string,
): void {
  followPush({ type: 'channel', serverId: serverOfChannel(channelId) ?? fallbackServerId, channelId });
  useChat.getState().setJumpTarget({ channelId, messageId });
}
