import type { DenLayout } from '#contract/places/denLayout.ts';
import { ignoreFailure } from '#core/async.ts';
import { isSame } from '#core/records/sameRecords.ts';
import { savesOver } from '#core/requests/savesOver.ts';
import { denApi } from '../../denApi.ts';
import { mergeDen } from './mergeDen.ts';

/** More than can come in the middle of a save. */
const HEARD = 20;

export type SaveDen = (change: (stored: DenLayout) => Partial<DenLayout>) => Promise<void>;

/**
 * Saves changes of a den over what the server holds then. Between the two requests somebody else may save too: the room
 * tells of it, and what the save has overwritten is saved again. `onSaved` gets what the room has not told of yet.
 */
export function createDenSaves(ownerId: string, onSaved: (den: DenLayout) => void) {
  const send = savesOver(denApi.den, denApi.saveDen);
  /** What the room has told since the last save began. */
  let heard: readonly DenLayout[] = [];
  /** The last save: what it was laid over, and what came of it. */
  let last: { stored?: DenLayout; saved?: DenLayout } = {};

  const save: SaveDen = async change => {
    [heard, last] = [[], {}];
    const mine: typeof last = {};
    try {
      const saved = await send(stored => {
        const changed = change(stored);
        Object.assign(mine, { stored, saved: { ...stored, ...changed } });
        return changed;
      }, ownerId);
      mine.saved = saved;
      if (!heard.some(den => isSame(den, saved))) onSaved(saved);
    } finally {
      // Without an answer it may have been saved all the same: then the room tells.
      last = mine;
      restoreMissed();
    }
  };

  function restoreMissed(): void {
    const { stored, saved } = last;
    if (!stored || !saved) return;
    const at = heard.findLastIndex(den => isSame(den, saved));
    if (at < 0) return;
    last = {};
    const missed = heard[at - 1];
    const restore = (den: DenLayout) => (missed ? mergeDen(den, stored, missed).den : den);
    if (!isSame(restore(saved), saved)) void ignoreFailure(save(restore), 'the next save finds it as it is');
  }

  return {
    save,
    /** The room tells of every saved den. Of those that it tells of while the line is away, the last is loaded later. */
    hear(den: DenLayout) {
      heard = [...heard, den].slice(-HEARD);
      restoreMissed();
    },
  };
}
