import { TOLD_HERE_ONLY, useAction } from '#core/asking/useAction.ts';

/** Returns whether the action is running, and a function that starts it. For actions that show their own errors. */
export function useBusy(action: () => Promise<void>) {
  const { busy, run } = useAction();
  return [busy, () => void run({ deed: TOLD_HERE_ONLY }, action)] as const;
}
