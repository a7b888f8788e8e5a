import { inTurn } from '#core/async.ts';
import { isNativeAndroid } from '#core/platform/platform.ts';
import type { CallSession } from '../callFocus.ts';

type Service = { start(): Promise<void>; stop(): Promise<void> };

/** Runs the service while any session needs it; its starts and stops never overlap. */
export function keepAliveOf(load: () => Promise<Service>) {
  const active = new Set<CallSession>();
  const turn = inTurn();
  let isRunning = false;
  return (session: CallSession, isActive: boolean): Promise<void> => {
    if (isActive) active.add(session);
    else active.delete(session);
    return turn(async () => {
      const isWanted = active.size > 0;
      if (isWanted === isRunning) return;
      const service = await load();
      await (isWanted ? service.start() : service.stop());
      isRunning = isWanted;
    });
  };
}

const keepAlive = keepAliveOf(async () => {
  const { CallKeepAlive } = await import('./phonePlugins.ts');
  // A plugin answers every name, `then` too, so it cannot be the outcome of a promise itself.
  return { start: () => CallKeepAlive.start(), stop: () => CallKeepAlive.stop() };
});

/** Lets Android keep the microphone alive in the background while a session lasts. Elsewhere it does nothing. */
export const setCallKeepAlive = async (session: CallSession, isActive: boolean): Promise<void> => {
  if (isNativeAndroid) await keepAlive(session, isActive);
};
