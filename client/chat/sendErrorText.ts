import { errorText, UNREACHABLE } from '#core/errorText.ts';
import { useChat } from '#core/messages/chat.ts';

/** What to show when something could not be sent: the server's own words where there are any. */
export const sendErrorText = (error: unknown, otherwise?: string): string =>
  useChat.getState().connected ? errorText(error, otherwise) : UNREACHABLE;
