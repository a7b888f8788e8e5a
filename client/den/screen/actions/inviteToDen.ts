import { DEN_INVITE_MIME } from '#contract/chat/direct.ts';
import { openDm } from '#core/messages/conversations.ts';
import { useSocial } from '#core/messages/social.ts';

export type InvitingDen = { readonly ownerId: string; readonly ownerName: string };

/** Sends a friend a card that leads to the den. Rejects if that fails. */
export async function inviteToDen(friendId: string, { ownerId, ownerName }: InvitingDen): Promise<void> {
  const conversationId = await openDm(friendId);
  const card = { url: `den:${ownerId}`, name: `${ownerName}'s room`, type: DEN_INVITE_MIME, size: 0 };
  await useSocial.getState().send(conversationId, '', card);
}
