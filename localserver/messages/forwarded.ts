import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import { cleanName } from '#rules/text/cleanName.ts';
import { refusalOf } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { accountById } from '../people/directory.ts';
import { enter } from './access.ts';

type Copy = { readonly content: string; readonly attachment: OutgoingAttachment | null };

function canRead(database: Database, user: Account, chatId: string): boolean {
  try {
    enter(database, user, chatId, 'ReadMessageHistory');
    return true;
  } catch (failure) {
    if (refusalOf(failure)) return false;
    throw failure;
  }
}

/**
 * Whom a forwarded message is from, as its sender says: so that nobody puts words into somebody's mouth, it must stand
 * where the sender can read it. Otherwise it is from nobody.
 */
export function forwardedFrom(
  database: Database,
  user: Account,
  fromName: string,
  { content, attachment }: Copy,
): string {
  const isOriginal = [...database.messageById.values()].some(
    message =>
      message.content === content &&
      message.attachment?.url === attachment?.url &&
      cleanName(accountById(database, message.authorId).profile.displayName) === cleanName(fromName) &&
      canRead(database, user, message.chatId),
  );
  return isOriginal ? fromName : '';
}
