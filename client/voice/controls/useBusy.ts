import { TOLD_HERE_ONLY, useAction } from '#core/asking/useAction.ts';

/** For work that tells of its failures itself: whether it is under way, and the press that begins it. */
export function useBusy(work: () => Promise<void>) {
  const { busy, run } = useAction();
  return [busy, () => void run({ deed: TOLD_HERE_ONLY }, work)] as const;
}
