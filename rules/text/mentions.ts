import type { ChannelMessage } from '#contract/chat/messages.ts';
import type { User } from '#contract/people/session.ts';
import { isSystemBot } from '../systemBot.ts';
import { foldText } from './foldText.ts';

/**
 * Matches an `@` and a name, but not the middle of an e-mail address. A Latin name ends where another script continues, as
 * in `@mayaさん`. In other scripts, vowels can be marks, and invisible characters can separate or join letters.
 */
export const MENTION =
  /(?<![\p{Script=Latin}\d])@([\p{N}_]*\p{Script=Latin}[\p{Script=Latin}\p{M}\p{N}_]*|[\p{L}\p{M}\p{N}_\u200c\u200d]+)/gu;

/** True if a text mentions the user or everyone with an `@`. */
export function isMentioned(
  content: string,
  { userName, displayName }: Pick<User, 'userName' | 'displayName'>,
) {
  const names = ['everyone', userName, displayName].map(foldText);
  return [...content.matchAll(MENTION)].some(([, name = '']) => names.includes(foldText(name)));
}

/** True for posts of the free-games bot that announce a deal. They start with the name of a store. */
export function isDealPost({ authorId, content }: Pick<ChannelMessage, 'authorId' | 'content'>): boolean {
  return isSystemBot(authorId) && /^@(steam|epic|gog|other)\b/i.test(content);
}
