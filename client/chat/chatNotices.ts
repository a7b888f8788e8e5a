import { useLayoutEffect } from 'react';
import { create } from 'zustand';
import { debounce } from '#core/async.ts';
import { pressOnce } from '#core/input/pressOnce.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { showLateFailure } from '#core/notifications/toastMessage.ts';
import { getFailureText } from '#core/requests/failure.ts';

const NOTICE_MS = 2_400;

/** Notices by conversation id. */
const useNotices = create<Readonly<Record<string, string>>>()(() => ({}));

/** Conversations on screen, one entry for each view that shows them. */
const shown = new Set<{ readonly chatId: string }>();

/** Returns the short notice to show at the bottom of a conversation. The notice disappears by itself. */
export function useChatNotice(chatId: string): string | undefined {
  useLayoutEffect(() => {
    const view = { chatId };
    shown.add(view);
    return () => void shown.delete(view);
  }, [chatId]);
  return useNotices(notices => notices[chatId]);
}

const hide = debounce(() => useNotices.setState({}, true), NOTICE_MS);

export function showChatNotice({ id }: Pick<Conversation, 'id'>, text: string): void {
  useNotices.setState({ [id]: text }, true);
  hide();
}

/** Shows a failure in the conversation, or as a toast if the user has left it. `errorText` says what failed. */
export function showChatFailure(
  conversation: Pick<Conversation, 'id'>,
  errorText: string,
  failure: unknown,
): void {
  if ([...shown].some(({ chatId }) => chatId === conversation.id))
    showChatNotice(conversation, getFailureText(failure, errorText));
  else showLateFailure(errorText, failure);
}

type MessageAction = {
  /** Identifies the action: a second press does nothing while the first is in progress. */
  readonly key: string;
  readonly errorText: string;
  run(): Promise<void>;
};

/** Changes a message, and shows a notice if that fails. The message itself only changes when the server's event arrives. */
export const runMessageAction = (conversation: Conversation, { key, errorText, run }: MessageAction) =>
  pressOnce(key, () => run().catch(failure => showChatFailure(conversation, errorText, failure)));
