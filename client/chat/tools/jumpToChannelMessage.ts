import type { ChannelMessage } from '#contract/chat/messages.ts';
import { channelConversation } from '#core/messages/channelConversation.ts';
import { followPush } from '#core/navigation/goTo.ts';
import { serverOfChannel } from '#core/servers/serverLists.ts';

export type MessageInChannel = Pick<ChannelMessage, 'id' | 'channelId'>;

/** Opens the channel of a message that was found, and shows it there. */
export function jumpToChannelMessage(
  { id: messageId, channelId }: MessageInChannel,
  fallbackServerId: string,
): void {
  followPush({ type: 'channel', serverId: serverOfChannel(channelId) ?? fallbackServerId, channelId });
  channelConversation(channelId).show(messageId);
}
