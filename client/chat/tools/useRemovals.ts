import { useState } from 'react';
import { getFailureText } from '#core/requests/failure.ts';

/** Hides removed items of a list immediately. If the server refuses, they return with the reason. */
export function useRemovals<Id>(errorText: string) {
  /** By id: null while an item is hidden, or the reason why it has returned. */
  const [outcomes, setOutcomes] = useState<ReadonlyMap<Id, string | null>>(new Map());
  const setOutcome = (id: Id, reason: string | null) => setOutcomes(known => new Map(known).set(id, reason));
  return {
    isRemoved: (id: Id) => outcomes.get(id) === null,
    errorOf: (id: Id) => outcomes.get(id),
    async remove(id: Id, request: () => Promise<unknown>): Promise<void> {
      setOutcome(id, null);
      try {
        await request();
      } catch (failure) {
        setOutcome(id, getFailureText(failure, errorText));
      }
    },
  };
}
