import { errorText, UNREACHABLE } from '#core/errorText.ts';
import type { ReadableConversation } from '#core/messages/conversation.ts';

/** Why a message, a file or a change was not taken: without a connection, its loss is the reason. */
export const sendErrorText = ({ state }: ReadableConversation, error: unknown, otherwise?: string): string =>
  state().connected ? errorText(error, otherwise) : UNREACHABLE;
