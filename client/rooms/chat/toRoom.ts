import { learn } from '#chat/drafts/arrivals.ts';
import type { Destination } from '#chat/drafts/sendDraft.ts';
import { ignoreFailure } from '#core/async.ts';
import { Failure, failureText } from '#core/requests/failure.ts';
import type { LoungeSession } from '../session/loungeSession.ts';

/** The words of a room's draft go to the room. There is no session before the room is there. */
export const toRoom = (session: LoungeSession | null, draftId: string): Destination => ({
  draftId,
  newest: async () => session?.messages.at(-1)?.id ?? 0,
  async send({ text }) {
    if (!session) throw new Failure('unsent', 'Join the room before chatting.');
    await session.sendChat(text);
  },
  whyNot: failure => failureText(failure, 'Could not send this message.'),
  findOut: async () =>
    session &&
    ignoreFailure(
      learn(draftId, after => session.ownChatSince(after)),
      'the next join tells',
    ),
});
