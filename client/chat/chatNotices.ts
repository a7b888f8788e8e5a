import { useLayoutEffect } from 'react';
import { create } from 'zustand';
import { debounce } from '#core/async.ts';
import { pressOnce } from '#core/input/pressOnce.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { showLateFailure } from '#core/notifications/toastMessage.ts';
import { getFailureKind, getFailureText } from '#core/requests/failure.ts';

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

/**
 * Shows a failure in the conversation, or as a toast if the user has left it. `actionName` names the
 * action: see `showLateFailure`.
 */
export function showChatFailure(
  conversation: Pick<Conversation, 'id'>,
  {
    actionName,
    failure,
    text = getFailureText(failure),
  }: { actionName: string; failure: unknown; text?: string },
): void {
  const isUnknown = getFailureKind(failure) === 'unknown';
  if ([...shown].some(({ chatId }) => chatId === conversation.id)) showChatNotice(conversation, text);
  else showLateFailure(actionName, failure, isUnknown ? 'Check the chat to see if it worked.' : text);
}

type MessageAction = {
  /** Identifies the action: a second press does nothing while the first is in progress. */
  readonly key: string;
  /** Names the action, as in "Ending your poll". See `showLateFailure`. */
  readonly actionName: string;
  run(): Promise<void>;
};

/** Changes a message, and shows a notice if that fails. The message itself only changes when the server's event arrives. */
export const runMessageAction = (conversation: Conversation, { key, actionName, run }: MessageAction) =>
  pressOnce(key, async () => {
    try {
      await run();
    } catch (failure) {
      const isUnknown = getFailureKind(failure) === 'unknown';
      const text = isUnknown ? `${actionName} may not have worked.` : getFailureText(failure);
      showChatFailure(conversation, { actionName, failure, text });
    }
  });
