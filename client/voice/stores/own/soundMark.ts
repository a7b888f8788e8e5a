import { readStored, readStoredJson, writeStored } from '#core/storage.ts';
import { msSince } from '#core/time/msSince.ts';
import type { CallSession } from '../../callFocus.ts';
import type { OwnSound } from '../../talk/talkState.ts';

/** How the user sounds in the talk that goes on in one of this browser's windows, for another that takes it over. */
type Mark = OwnSound & { readonly talkId: string; readonly page: number; readonly at: number };

const keyOf = (session: CallSession) => `quorvel.ownSound.${session}`;

/** Tells this page's marks from those of the other windows. */
const PAGE = Math.random();

const RENEW_EVERY_MS = 20_000;
/** Older marks are ignored: their window may have crashed. Hidden windows renew theirs once a minute. */
const HOLDS_FOR_MS = 90_000;

/** It goes with this page. Gives the function that takes it away, unless another window has left its own since. */
export function leaveMark(session: CallSession, talkId: string, { muted, deafened }: OwnSound): () => void {
  let text = '';
  const isThere = () => readStored(keyOf(session)) === text;
  function write() {
    const mark: Mark = { talkId, page: PAGE, at: Date.now(), muted, deafened };
    text = JSON.stringify(mark);
    writeStored(keyOf(session), text);
  }
  write();
  const renewing = setInterval(() => {
    if (isThere()) write();
  }, RENEW_EVERY_MS);
  const take = () => {
    clearInterval(renewing);
    window.removeEventListener('pagehide', take);
    if (isThere()) writeStored(keyOf(session), null);
  };
  window.addEventListener('pagehide', take);
  return take;
}

/** Undefined when this browser knows nothing of that talk. */
export function readMark(session: CallSession, talkId: string): OwnSound | undefined {
  const mark = readStoredJson(keyOf(session)) as Partial<Mark> | null | undefined;
  const isFresh = msSince(Number(mark?.at)) < HOLDS_FOR_MS;
  return isFresh && mark?.talkId === talkId
    ? { muted: mark.muted !== false, deafened: mark.deafened === true }
    : undefined;
}
