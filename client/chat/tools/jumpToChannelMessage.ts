import type { ChannelMessage } from '#contract/chat/messages.ts';
import { ignoreFailure } from '#core/async.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { openPushTarget } from '#core/navigation/goTo.ts';
import { showToast } from '#core/notifications/toastMessage.ts';
import { api } from '#core/requests/api.ts';
import { findServerOfChannel } from '#core/servers/serverLists.ts';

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
export function showInChannel({ id: messageId, channelId }: MessageInChannel): void {
  getChannelConversation(channelId).show(messageId);
  void ignoreFailure(showTableNotice(channelId), 'the channel loads its table itself, too');
}

async function showTableNotice(channelId: string): Promise<void> {
  const { enabled } = await api.channelTable(channelId);
  if (enabled) showToast({ title: 'That channel is now a table', text: 'Its messages are no longer shown.' });
}
