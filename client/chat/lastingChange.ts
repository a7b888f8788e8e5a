import { create } from 'zustand';
import type { Conversation } from '#core/messages/conversation.ts';
import { pressOnce } from '#core/presses.ts';
import { failureText, isRefused } from '#core/requests/failure.ts';

const NOTICE_MS = 2_400;

/** What is said at the foot of a conversation, by its id. It goes by itself. */
export const useChatNotice = create<Readonly<Record<string, string>>>()(() => ({}));

let timer: ReturnType<typeof setTimeout> | undefined;

export function tellInChat({ id }: Pick<Conversation, 'id'>, text: string): void {
  clearTimeout(timer);
  useChatNotice.setState({ [id]: text }, true);
  timer = setTimeout(() => useChatNotice.setState({}, true), NOTICE_MS);
}

type LastingChange = {
  /** Names it: a second press does nothing while the first is under way. */
  readonly key: string;
  /** What will have become of it, such as "deleted". */
  readonly done: string;
  /** Stands for a refusal without words, and for an answer that got lost. */
  readonly otherwise: string;
  run(): Promise<void>;
};

/**
 * Changes something that was said. It shows once the server tells of it, and waits for the connection while that is away,
 * so both the wait and a refusal are told.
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
