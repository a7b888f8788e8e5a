/**
 * Runs a step while no other window of this browser runs one of that name. `patienceMs` is longer than any step takes: a
 * window that holds the lock for that long was frozen in the middle of its own.
 */
export function withWindowLock<Result>(
  name: string,
  patienceMs: number,
  step: () => Promise<Result>,
): Promise<Result> {
  const locks = (globalThis.navigator as Navigator | undefined)?.locks as LockManager | undefined;
  if (!locks) return step();
  let hasBegun = false;
  const begin = () => {
    hasBegun = true;
    return step();
  };
  const signal = AbortSignal.timeout(patienceMs);
  return locks.request(`quorvel.${name}`, { signal }, begin).catch(failure => {
    if (hasBegun) throw failure;
    return step();
  });
}
