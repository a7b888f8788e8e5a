import { useAction } from '#core/actions/useAction.ts';

/** Returns whether the action is running, and a function that starts it. For actions that show their own errors. */
export function useBusy(action: () => Promise<void>) {
  const { busy, run } = useAction();
  return [busy, () => void run({}, action)] as const;
}
