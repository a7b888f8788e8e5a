import type { Reaction } from '#contract/chat/messages.ts';
import { type Check, Invalid, text } from '#rules/checks.ts';
import { isEmoji } from '#rules/text/emoji.ts';

/** Emoji → people who reacted with it, in the order they did. */
export type StoredReactions = Map<string, Set<string>>;

export const emojiCheck: Check<string> = (value, name) => {
  const emoji = text(64)(value, name);
  if (!isEmoji(emoji)) throw new Invalid('Choose an emoji.');
  return emoji;
};

export const reactionList = (reactions: StoredReactions): Reaction[] =>
  [...reactions].map(([emoji, userIds]) => ({ emoji, userIds: [...userIds] }));

/** Adds or removes someone's reaction. Returns false if nothing changed. */
export function setReaction(
  reactions: StoredReactions,
  userId: string,
  emoji: string,
  selected: boolean,
): boolean {
  const userIds = reactions.get(emoji) ?? new Set();
  if (userIds.has(userId) === selected) return false;
  if (selected) userIds.add(userId);
  else userIds.delete(userId);
  if (userIds.size > 0) reactions.set(emoji, userIds);
  else reactions.delete(emoji);
  return true;
}
