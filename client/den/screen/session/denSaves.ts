import type { DenLayout } from '#contract/places/denLayout.ts';
import { ignoreFailure } from '#core/async.ts';
import { isEqual } from '#core/records/equalRecords.ts';
import { createRecordSaver } from '#core/requests/recordSaver.ts';
import { denApi } from '../../denApi.ts';
import { mergeDen } from './mergeDen.ts';

/** Enough for all changes that can arrive during one save. */
const MAX_RECEIVED = 20;

export type SaveDen = (change: (stored: DenLayout) => Partial<DenLayout>) => Promise<void>;

/**
 * Saves changes to a den: loads the latest version from the server, applies the changes and saves the result. Someone else
 * may save in between: the room's events show this, and whatever was overwritten is saved again. `onSaved` receives a saved
 * den unless the room has already sent it.
 */
export function createDenSaves(ownerId: string, onSaved: (den: DenLayout) => void) {
  const send = createRecordSaver(denApi.den, denApi.saveDen);
  /** Dens that the room has sent since the last save started. */
  let received: readonly DenLayout[] = [];
  /** The last save: the version it was applied to, and the result. */
  let last: { stored?: DenLayout; saved?: DenLayout } = {};

  const save: SaveDen = async change => {
    [received, last] = [[], {}];
    const mine: typeof last = {};
    try {
      const saved = await send(stored => {
        const changed = change(stored);
        Object.assign(mine, { stored, saved: { ...stored, ...changed } });
        return changed;
      }, ownerId);
      mine.saved = saved;
      if (!received.some(den => isEqual(den, saved))) onSaved(saved);
    } finally {
      // If the response got lost, the den may still have been saved. The room will then send it.
      last = mine;
      restoreMissed();
    }
  };

  function restoreMissed(): void {
    const { stored, saved } = last;
    if (!stored || !saved) return;
    const at = received.findLastIndex(den => isEqual(den, saved));
    if (at < 0) return;
    last = {};
    const missed = received[at - 1];
    const restore = (den: DenLayout) => (missed ? mergeDen(den, stored, missed).den : den);
    if (!isEqual(restore(saved), saved)) void ignoreFailure(save(restore), 'the next save finds it as it is');
  }

  return {
    save,
    /**
     * Call this with every den that the room sends after a save. If several were saved while offline, call it with the
     * last one after reconnecting.
     */
    handleDenChanged(den: DenLayout) {
      received = [...received, den].slice(-MAX_RECEIVED);
      restoreMissed();
    },
  };
}
