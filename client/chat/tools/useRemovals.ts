import { useState } from 'react';
import { failureText } from '#core/requests/failure.ts';

/** What somebody takes out of a list is gone at once. When the server refuses, it stands there again, with the reason. */
export function useRemovals<Id>(otherwise: string) {
  /** By id: why it is back, or nothing as long as it is gone. */
  const [outcomes, setOutcomes] = useState<ReadonlyMap<Id, string | null>>(new Map());
  const note = (id: Id, reason: string | null) => setOutcomes(known => new Map(known).set(id, reason));
  return {
    isRemoved: (id: Id) => outcomes.get(id) === null,
    errorOf: (id: Id) => outcomes.get(id),
    async remove(id: Id, tellServer: () => Promise<unknown>): Promise<void> {
      note(id, null);
      try {
        await tellServer();
      } catch (failure) {
        note(id, failureText(failure, otherwise));
      }
    },
  };
}
