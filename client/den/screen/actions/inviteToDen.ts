import { DEN_INVITE_MIME } from '#contract/chat/direct.ts';
import { openDm } from '#core/messages/conversations.ts';
import { useSocial } from '#core/messages/social.ts';
import { Failure, failureText } from '#core/requests/failure.ts';

/** The den that somebody is invited to. */
export type InvitingDen = { readonly ownerId: string; readonly ownerName: string };

/** Sends a friend a card that leads to the den's door. Can fail. */
export async function inviteToDen(friendId: string, { ownerId, ownerName }: InvitingDen): Promise<void> {
  const conversationId = await openDm(friendId).catch(cause => {
    // Whatever became of the conversation, no invite is in it.
    throw new Failure('unsent', failureText(cause), 0, cause);
  });
  const card = { url: `den:${ownerId}`, name: `${ownerName}'s room`, type: DEN_INVITE_MIME, size: 0 };
  await useSocial.getState().send(conversationId, '', card);
}
