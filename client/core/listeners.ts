/** A list of callbacks. `add` returns a function that removes the callback again. */
export function createListeners<Args extends readonly unknown[] = []>() {
  const callbacks = new Set<(...args: Args) => void>();
  return {
    add(callback: (...args: Args) => void): () => void {
      callbacks.add(callback);
      return () => callbacks.delete(callback);
    },
    /** Calls all callbacks. If one throws an error, it is logged, and the others still run. */
    emit(...args: Args): void {
      for (const callback of [...callbacks]) {
        try {
          callback(...args);
        } catch (error) {
          console.error(error);
        }
      }
    },
  };
}

/** Resolves the next time the callbacks are called. */
export function waitForEvent({ add }: Pick<ReturnType<typeof createListeners>, 'add'>): Promise<undefined> {
  return new Promise(resolve => {
    const stop = add(() => {
      stop();
      resolve(undefined);
    });
  });
}

/** Combines several subscriptions. Returns one function that stops all of them. */
export const combineStops = (stops: readonly ((() => void) | undefined)[]) => (): void => {
  for (const stop of stops) stop?.();
};
