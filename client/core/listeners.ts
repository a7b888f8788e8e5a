/** A list of callbacks: `add` gives the function that removes the callback again. */
export function createListeners<Args extends readonly unknown[] = []>() {
  const callbacks = new Set<(...args: Args) => void>();
  return {
    add(callback: (...args: Args) => void): () => void {
      callbacks.add(callback);
      return () => callbacks.delete(callback);
    },
    /** Calls them all: one that fails is reported and keeps no other from running. */
    call(...args: Args): void {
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

/** Ends when they are called next. */
export function waitForCall({ add }: Pick<ReturnType<typeof createListeners>, 'add'>): Promise<undefined> {
  return new Promise(resolve => {
    const stop = add(() => {
      stop();
      resolve(undefined);
    });
  });
}

/** Several subscriptions with one end: gives the function that stops them all. */
export const combineStops = (stops: readonly ((() => void) | undefined)[]) => (): void => {
  for (const stop of stops) stop?.();
};
