import { answered } from '#core/hub/supervision.ts';
import { Failure } from '#core/requests/failure.ts';
import type { LoungeHub, LoungeSessionSetup } from '../loungeSession.ts';
import { roomErrorMessage } from '../roomErrorMessage.ts';

/** What all parts of a session share: the connection, and how what is asked of it fails. */
export type RoomLink = ReturnType<typeof createRoomLink>;

export function createRoomLink(hub: LoungeHub, { status }: Pick<LoungeSessionSetup, 'status'>) {
  const isConnected = () => hub.state === 'Connected';
  const link = {
    hub,
    /** The session was stopped: nothing is told or changed any more. */
    isOver: false,
    isUp: () => isConnected() && !link.isOver,
    /** Ends once the connection has outlasted the last sleep, or the next one is in the room: what the user asks for waits. */
    checked: Promise.resolve(),

    report(failure: unknown, isLasting?: boolean) {
      const text = roomErrorMessage(failure);
      if (text && !link.isOver) status(text, isLasting);
    },

    /** Never fails: the status line tells. Failures by a lost connection are not shown, since that has a notice of its own. */
    async attempt<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
      const wasUp = isConnected();
      try {
        return await ask();
      } catch (failure) {
        if (!wasUp || isConnected()) link.report(failure);
        return undefined;
      }
    },

    /** Fails with a text for the user: `offline` while there is no connection. */
    async command<Answer>(offline: string, ask: () => Promise<Answer>): Promise<Answer> {
      await link.checked;
      if (!link.isUp()) throw new Failure('unsent', offline);
      try {
        return await answered(ask());
      } catch (failure) {
        throw new Error(link.isUp() ? roomErrorMessage(failure) : offline, { cause: failure });
      }
    },
  };
  return link;
}
