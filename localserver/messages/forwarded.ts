import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import { cleanName } from '#rules/text/cleanName.ts';
import { getRefusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import { requireChatAccess } from './access.ts';

type Copy = { readonly content: string; readonly attachment: OutgoingAttachment | null };

function canRead(database: Database, user: Account, chatId: string): boolean {
  try {
    requireChatAccess(database, user, chatId, 'ReadMessageHistory');
    return true;
  } catch (failure) {
    if (getRefusal(failure)) return false;
    throw failure;
  }
}

/**
 * Returns the name of the author of a forwarded message, if the sender can read a message by this author with the same
 * content. Otherwise returns an empty text, so that people can't make up quotes.
 */
export function findForwardedAuthor(
  database: Database,
  user: Account,
  fromName: string,
  { content, attachment }: Copy,
): string {
  const isOriginal = [...database.messageById.values()].some(
    message =>
      message.content === content &&
      message.attachment?.url === attachment?.url &&
      cleanName(getAccount(database, message.authorId).profile.displayName) === cleanName(fromName) &&
      canRead(database, user, message.chatId),
  );
  return isOriginal ? fromName : '';
}
