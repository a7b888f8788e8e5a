import type { ChannelMessage } from '#contract/talk/messages.ts';
import { useChat } from '#core/messages/chat.ts';
import { sendErrorText } from '../sendErrorText.ts';
import { useUnsent } from './unsent.ts';

/** Sends a message of text alone. If the server does not take it, it is kept for the text field. */
export async function sendText(channelId: string, text: string, replyTo: ChannelMessage | null) {
  const { keep } = useUnsent.getState();
  const noticeBefore = useChat.getState().sendNotice;
  try {
    await useChat.getState().send(channelId, text, null, replyTo?.id ?? null);
  } catch (failure) {
    keep(channelId, { text, replyTo, error: sendErrorText(failure) });
    return;
  }
  // The server may also answer with a notice, which arrives before the send has ended and is shown by itself.
  const notice = useChat.getState().sendNotice;
  if (notice && notice !== noticeBefore && notice.channelId === channelId) {
    keep(channelId, { text, replyTo, error: '' });
  }
}
