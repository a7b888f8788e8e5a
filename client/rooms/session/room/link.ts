import { checkConnectionIfSlow } from '#core/hub/supervision.ts';
import { Failure } from '#core/requests/failure.ts';
import type { LoungeHub, LoungeSessionSetup } from '../loungeSession.ts';
import { roomErrorMessage } from '../roomErrorMessage.ts';

/** Shared by all parts of a session: the connection, and the handling of failed requests. */
export type RoomLink = ReturnType<typeof createRoomLink>;

export function createRoomLink(hub: LoungeHub, { status }: Pick<LoungeSessionSetup, 'status'>) {
  const isConnected = () => hub.state === 'Connected';
  const link = {
    hub,
    /** True after the session has stopped. Nothing is reported or changed any more. */
    isOver: false,
    isUp: () => isConnected() && !link.isOver,
    /** Resolves when the connection has been checked after a sleep, or replaced. User actions wait for this. */
    checked: Promise.resolve(),

    report(failure: unknown, isLasting?: boolean) {
      const text = roomErrorMessage(failure);
      if (text && !link.isOver) status(text, isLasting);
    },

    /** Never rejects. Errors appear in the status line, except for those of a lost connection, which has its own notice. */
    async attempt<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
      const wasUp = isConnected();
      try {
        return await ask();
      } catch (failure) {
        if (!wasUp || isConnected()) link.report(failure);
        return undefined;
      }
    },

    /** Rejects with an error message for the user: `offline` if there is no connection. */
    async command<Answer>(offline: string, ask: () => Promise<Answer>): Promise<Answer> {
      await link.checked;
      if (!link.isUp()) throw new Failure('unsent', offline);
      try {
        return await checkConnectionIfSlow(ask());
      } catch (failure) {
        throw new Error(link.isUp() ? roomErrorMessage(failure) : offline, { cause: failure });
      }
    },
  };
  return link;
}
