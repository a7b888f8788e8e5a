import type { MessageBase } from '#contract/chat/messages.ts';

const GROUP_MS = 300_000;

type Groupable = Pick<MessageBase, 'authorId' | 'createdAt' | 'replyToId' | 'systemType'>;

/** True if a message is shown below the previous one without repeating its author. */
export function isGroupedWith(
  previous: Groupable | undefined,
  message: Groupable,
  isNewDay: boolean,
): boolean {
  if (!previous || isNewDay || previous.systemType || message.systemType) return false;
  if (message.replyToId || previous.authorId !== message.authorId) return false;
  const passed = Date.parse(message.createdAt) - Date.parse(previous.createdAt);
  return passed >= 0 && passed <= GROUP_MS;
}
