import { createQueue } from '#core/async.ts';
import { isNativeAndroid } from '#core/platform/platform.ts';
import type { TalkKind } from '../talk/talkState.ts';

type Service = { start(): Promise<void>; stop(): Promise<void> };

/** Returns a function that runs the service while any talk needs it. Starting and stopping never overlap. */
export function createKeepAlive(load: () => Promise<Service>) {
  const active = new Set<TalkKind>();
  const enqueue = createQueue();
  let isRunning = false;
  return (talkKind: TalkKind, isActive: boolean): Promise<void> => {
    if (isActive) active.add(talkKind);
    else active.delete(talkKind);
    return enqueue(async () => {
      const isWanted = active.size > 0;
      if (isWanted === isRunning) return;
      const service = await load();
      await (isWanted ? service.start() : service.stop());
      isRunning = isWanted;
    });
  };
}

const keepAlive = createKeepAlive(async () => {
  const { CallKeepAlive } = await import('./phonePlugins.ts');
  // Don't return the plugin itself. It accepts calls to any method, even `then`, so the promise would
  // treat it as another promise.
  return { start: () => CallKeepAlive.start(), stop: () => CallKeepAlive.stop() };
});

/** Keeps the microphone active in the background during a talk. Only needed on Android, and does nothing elsewhere. */
export const setCallKeepAlive = async (talkKind: TalkKind, isActive: boolean): Promise<void> => {
  if (isNativeAndroid) await keepAlive(talkKind, isActive);
};
