import { create } from 'zustand';
import { debounce } from '#core/async.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { pressOnce } from '#core/presses.ts';
import { failureText, isRefused } from '#core/requests/failure.ts';

const NOTICE_MS = 2_400;

/** A short notice at the foot of a conversation, by its id. It disappears by itself. */
export const useChatNotice = create<Readonly<Record<string, string>>>()(() => ({}));

const hide = debounce(() => useChatNotice.setState({}, true), NOTICE_MS);

export function tellInChat({ id }: Pick<Conversation, 'id'>, text: string): void {
  useChatNotice.setState({ [id]: text }, true);
  hide();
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
      tellInChat(conversation, isRefused(failure) ? failureText(failure, otherwise) : otherwise);
    }
  });
