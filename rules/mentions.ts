import type { User } from '#contract/people/session.ts';
import type { ChannelMessage } from '#contract/talk/messages.ts';
import { isSystemBot } from './systemBot.ts';

/** Whether a text names the user, or everyone, after an `@`. */
export function mentions(content: string, { userName, displayName }: Pick<User, 'userName' | 'displayName'>) {
  const names = ['everyone', userName.toLowerCase(), displayName.toLowerCase()];
  return [...content.matchAll(/@([\p{L}\p{N}_]+)/gu)].some(
    ([, name]) => name && names.includes(name.toLowerCase()),
  );
}

/** A post of the free-games bot, which begins by naming the store. */
export function isDealPost({ authorId, content }: Pick<ChannelMessage, 'authorId' | 'content'>): boolean {
  return isSystemBot(authorId) && /^@(steam|epic|gog|other)\b/i.test(content);
}
