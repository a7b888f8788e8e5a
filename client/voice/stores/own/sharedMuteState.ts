import { readStored, readStoredJson, writeStored } from '#core/storage/storage.ts';
import { getMsSince } from '#core/time/getMsSince.ts';
import type { MuteState, TalkKind } from '../../talk/talkState.ts';

/** The mute state of a talk in one of this browser's windows, for another window that takes it over. */
type SharedMuteState = MuteState & { readonly talkId: string; readonly page: number; readonly at: number };

const getKey = (talkKind: TalkKind) => `quorvel.ownSound.${talkKind}`;

/** Distinguishes this page's entries from those of other windows. */
const PAGE_ID = Math.random();

const RENEW_EVERY_MS = 20_000;
/** Older entries are ignored, because their window may have crashed. Hidden windows renew theirs only once a minute. */
const EXPIRES_AFTER_MS = 90_000;

/**
 * Shares the mute state until the page closes. Returns a function that removes it, unless another window
 * has shared its own since.
 */
export function shareMuteState(
  talkKind: TalkKind,
  talkId: string,
  { muted, deafened }: MuteState,
): () => void {
  let text = '';
  const isOwn = () => readStored(getKey(talkKind)) === text;
  function write() {
    const shared: SharedMuteState = { talkId, page: PAGE_ID, at: Date.now(), muted, deafened };
    text = JSON.stringify(shared);
    writeStored(getKey(talkKind), text);
  }
  write();
  const renewing = setInterval(() => {
    if (isOwn()) write();
  }, RENEW_EVERY_MS);
  const remove = () => {
    clearInterval(renewing);
    window.removeEventListener('pagehide', remove);
    if (isOwn()) writeStored(getKey(talkKind), null);
  };
  window.addEventListener('pagehide', remove);
  return remove;
}

/** Returns null if this browser knows nothing about that talk. */
export function readSharedMuteState(talkKind: TalkKind, talkId: string): MuteState | null {
  const shared = readStoredJson(getKey(talkKind)) as Partial<SharedMuteState> | null | undefined;
  const isFresh = getMsSince(Number(shared?.at)) < EXPIRES_AFTER_MS;
  return isFresh && shared?.talkId === talkId
    ? { muted: shared.muted !== false, deafened: shared.deafened === true }
    : null;
}
