/**
 * Runs a step while no other window of this browser runs a step with the same name. `maxWaitMs` must be longer than any
 * step takes. If another window keeps the lock for that long, it is frozen, and this step runs anyway.
 */
export function withWindowLock<Result>(
  name: string,
  maxWaitMs: number,
  step: () => Promise<Result>,
): Promise<Result> {
  const locks = (globalThis.navigator as Navigator | undefined)?.locks as LockManager | undefined;
  if (!locks) return step();
  let hasStarted = false;
  const start = () => {
    hasStarted = true;
    return step();
  };
  const signal = AbortSignal.timeout(maxWaitMs);
  return locks.request(`quorvel.${name}`, { signal }, start).catch(failure => {
    if (hasStarted) throw failure;
    return step();
  });
}
