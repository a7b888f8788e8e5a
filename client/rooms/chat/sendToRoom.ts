import { waitForEvent } from '#core/listeners.ts';
import { Failure, getFailureKind } from '#core/requests/failure.ts';
import type { LoungeSession } from '../session/loungeSession.ts';

/**
 * Posts a text in a 3D room's chat. If the connection is lost, waits for the next join, and rejects only if the text has
 * not arrived. `session` is null until the room is loaded.
 */
export async function sendToRoom(session: LoungeSession | null, text: string): Promise<void> {
  if (!session) throw new Failure('unsent', 'Join the room before chatting.');
  const after = session.messages.at(-1)?.id ?? 0;
  try {
    await session.sendChat(text);
  } catch (failure) {
    if (getFailureKind(failure) !== 'unknown' || session.connection.state === 'Connected') throw failure;
    await waitForEvent({ add: session.subscribeJoined });
    const own = await session.ownChatSince(after);
    if (!own.some(({ content }) => content === text)) throw failure;
  }
}
