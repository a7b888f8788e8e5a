/*
 * Opens the channel of a message and asks its conversation to show that message. The server is
 * looked up by the channel, and the caller's fallback is used only if none is found.
 */
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { openPushTarget } from '#core/navigation/goTo.ts';
import { findServerOfChannel } from '#core/servers/serverLists.ts';

/**
 * Two ids are enough, so anything that carries them can be jumped to.
 */
export type MessageInChannel = Pick<ChannelMessage, 'id' | 'channelId'>;

export function jumpToChannelMessage(message: MessageInChannel, fallbackServerId: string): void {
  const { channelId } = message;
  openPushTarget({
    type: 'channel',
    serverId: findServerOfChannel(channelId) ?? fallbackServerId,
    channelId,
  });
  showInChannel(message);
}

/** Shows a message in its channel, which is about to open. */
export const showInChannel = ({ id, channelId }: MessageInChannel): void =>
  getChannelConversation(channelId).show(id);
