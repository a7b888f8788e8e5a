import { useLayoutEffect } from 'react';
import { create } from 'zustand';
import { debounce } from '#core/async.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { tellLateFailure } from '#core/notifications/news.ts';
import { pressOnce } from '#core/presses.ts';
import { failureText, isRefused } from '#core/requests/failure.ts';

const NOTICE_MS = 2_400;

/** By the id of the conversation. */
const useNotices = create<Readonly<Record<string, string>>>()(() => ({}));

/** Conversations on screen, once for each of their views. */
const shown = new Set<{ readonly chatId: string }>();

/** A short notice at the foot of a conversation, for its view. It disappears by itself. */
export function useChatNotice(chatId: string): string | undefined {
  useLayoutEffect(() => {
    const view = { chatId };
    shown.add(view);
    return () => void shown.delete(view);
  }, [chatId]);
  return useNotices(notices => notices[chatId]);
}

const hide = debounce(() => useNotices.setState({}, true), NOTICE_MS);

export function tellInChat({ id }: Pick<Conversation, 'id'>, text: string): void {
  useNotices.setState({ [id]: text }, true);
  hide();
}

/** `deed` names what has failed for somebody who has left the conversation by then: see `tellLateFailure`. */
export function tellFailureIn(
  conversation: Pick<Conversation, 'id'>,
  { deed, failure, text = failureText(failure) }: { deed: string; failure: unknown; text?: string },
): void {
  if ([...shown].some(({ chatId }) => chatId === conversation.id)) tellInChat(conversation, text);
  else tellLateFailure(deed, failure, text);
}

type LastingChange = {
  /** Names it: a second press does nothing while the first is under way. */
  readonly key: string;
  /** The result as a participle, such as "deleted". */
  readonly done: string;
  /** Shown for a refusal without a text, and for a lost answer. */
  readonly otherwise: string;
  run(): Promise<void>;
};

/**
 * Changes a message. The change shows once the server announces it, and waits while the connection is away: the user is
 * told of the wait, and of a refusal.
 */
export const changeLastingly = (conversation: Conversation, { key, done, otherwise, run }: LastingChange) =>
  pressOnce(key, async () => {
    if (!conversation.state().connected)
      tellInChat(conversation, `It will be ${done} once you are connected again.`);
    try {
      await run();
    } catch (failure) {
      const text = isRefused(failure) ? failureText(failure, otherwise) : otherwise;
      tellFailureIn(conversation, { deed: 'Changing a message', failure, text });
    }
  });
