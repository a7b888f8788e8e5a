import { Failure } from '#core/requests/failure.ts';
import type { LoungeHub, LoungeSessionSetup } from '../loungeSession.ts';
import { roomErrorMessage } from '../roomErrorMessage.ts';

/** The connection and the error handling that all parts of a session share. */
export type RoomLink = ReturnType<typeof createRoomLink>;

export function createRoomLink(hub: LoungeHub, { status }: Pick<LoungeSessionSetup, 'status'>) {
  const isConnected = () => hub.state === 'Connected';
  const link = {
    hub,
    /** True after the session has stopped. It then reports no errors and changes nothing. */
    isOver: false,
    isUp: () => isConnected() && !link.isOver,

    report(failure: unknown, isLasting?: boolean) {
      const text = roomErrorMessage(failure);
      if (text && !link.isOver) status(text, isLasting);
    },

    /**
     * Never rejects. Errors appear in the status line, unless the connection was lost during the request,
     * because that has its own notice.
     */
    async attempt<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
      const wasUp = isConnected();
      try {
        return await ask();
      } catch (failure) {
        if (!wasUp || isConnected()) link.report(failure);
        return undefined;
      }
    },

    /** Rejects with an error message for the user. Without a connection, that message is `offline`. */
    async command<Answer>(offline: string, ask: () => Promise<Answer>): Promise<Answer> {
      if (!link.isUp()) throw new Failure('unsent', offline);
      try {
        return await ask();
      } catch (failure) {
        throw new Error(roomErrorMessage(failure), { cause: failure });
      }
    },
  };
  return link;
}
