import type { Conversation } from '#core/messages/conversation.ts';
import { draftIn } from './drafts.ts';

/**
 * Changes the message that is being edited. Gives whether its new text may be let go: whoever has written on meanwhile
 * keeps it. Fails with the server's reason.
 */
export async function saveEdit(conversation: Conversation): Promise<boolean> {
  const { edit } = draftIn(conversation.id);
  if (!edit) return false;
  await conversation.edit(edit.messageId, edit.text.trim());
  return draftIn(conversation.id).edit === edit;
}
