/*
 * Adapts a room's session to the interface through which drafts are sent. `send` posts the text,
 * while `findArrivals` has the server checked for the user's own messages after a given id.
 */
import { checkServer } from '#chat/drafts/arrivals.ts';
import type { Destination } from '#chat/drafts/sendDraft.ts';
import { ignoreFailure } from '#core/async.ts';
import { Failure, getFailureText } from '#core/requests/failure.ts';
import type { LoungeSession } from '../session/loungeSession.ts';

/** Sends a draft to a 3D room's chat. `session` is null until the room is loaded. */
export const toRoom = (session: LoungeSession | null, draftId: string): Destination => ({
  draftId,
  // An empty chat or a missing session gives 0, as in `sendToRoom`.
  loadNewestId: async () => session?.messages.at(-1)?.id ?? 0,
  async send({ text }) {
    if (!session) throw new Failure('unsent', 'Join the room before chatting.');
    await session.sendChat(text);
  },
  getError: failure => getFailureText(failure, 'Could not send this message.'),
  // Without a session there is nothing to ask, so this gives null and `checkServer` isn't called.
  findArrivals: async () =>
    session &&
    ignoreFailure(
      checkServer(draftId, after => session.ownChatSince(after)),
      'it is checked again on the next join',
    ),
});
