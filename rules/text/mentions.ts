import type { ChannelMessage } from '#contract/chat/messages.ts';
import type { User } from '#contract/people/session.ts';
import { isSystemBot } from '../systemBot.ts';
import { foldText } from './foldText.ts';

/**
 * An `@` and a name, which begin no e-mail address. A Latin name ends where another script goes on, as in `@mayaさん`; in
 * others, vowels are marks, and characters that nobody sees part or join the letters.
 */
export const MENTION =
  /(?<![\p{Script=Latin}\d])@([\p{N}_]*\p{Script=Latin}[\p{Script=Latin}\p{M}\p{N}_]*|[\p{L}\p{M}\p{N}_\u200c\u200d]+)/gu;

/** Whether a text names the user, or everyone, after an `@`. */
export function mentions(content: string, { userName, displayName }: Pick<User, 'userName' | 'displayName'>) {
  const names = ['everyone', userName, displayName].map(foldText);
  return [...content.matchAll(MENTION)].some(([, name = '']) => names.includes(foldText(name)));
}

/** A post of the free-games bot, which begins by naming the store. */
export function isDealPost({ authorId, content }: Pick<ChannelMessage, 'authorId' | 'content'>): boolean {
  return isSystemBot(authorId) && /^@(steam|epic|gog|other)\b/i.test(content);
}
