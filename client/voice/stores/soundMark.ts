import { readStored, readStoredJson, writeStored } from '#core/storage.ts';
import type { CallSession } from '../callFocus.ts';
import type { OwnSound } from '../talk/talkState.ts';

/** How the user sounds in the talk that goes on in one of this browser's windows, for another that takes it over. */
type Mark = OwnSound & { readonly talkId: string; readonly page: number };

const keyOf = (session: CallSession) => `quorvel.ownSound.${session}`;

/** Tells this page's marks from those of the other windows. */
const PAGE = Math.random();

/** Gives the function that takes the mark away, unless another window has left its own since. */
export function leaveMark(session: CallSession, talkId: string, { muted, deafened }: OwnSound): () => void {
  const mark: Mark = { talkId, page: PAGE, muted, deafened };
  const text = JSON.stringify(mark);
  writeStored(keyOf(session), text);
  return () => {
    if (readStored(keyOf(session)) === text) writeStored(keyOf(session), null);
  };
}

/** Undefined when this browser knows nothing of that talk. */
export function readMark(session: CallSession, talkId: string): OwnSound | undefined {
  const mark = readStoredJson(keyOf(session)) as Partial<Mark> | null | undefined;
  return mark?.talkId === talkId
    ? { muted: mark.muted !== false, deafened: mark.deafened === true }
    : undefined;
}
