import { debounce, ignoreFailure, inTurn } from '../async.ts';
import { subscribeMissed } from '../hub/chatHub.ts';
import { withWindowLock } from '../platform/windowLock.ts';
import { api } from '../requests/api.ts';
import { readStored, writeStored } from '../storage.ts';
import { currentSettings, registerMutedSync, storeSettings } from './settings.ts';

/** Set while a change made here has not reached the server. */
const DIRTY = 'quorvel:mutesDirty';
/** Set once this device and the server have agreed on a list. */
const SYNCED = 'quorvel:mutesSynced';
const TOGGLE_PAUSE_MS = 300;

const localList = () => currentSettings().mutedChannels;
const hasUnsentChange = () => readStored(DIRTY) !== null;

const inThisWindow = inTurn();
/** One list at a time, so that an older one never arrives after a newer one, whichever window sends it. */
const sending = (step: () => Promise<void>) => inThisWindow(() => withWindowLock('mutes', 40_000, step));

/** Sends this device's list. The mark stays when the list has changed again meanwhile. */
export function pushMutedChannels(): Promise<void> {
  return sending(async () => {
    const sent = localList();
    await api.setMuted(sent);
    if (localList() === sent) writeStored(DIRTY, null);
  });
}

const pushSoon = debounce(() => {
  ignoreFailure(pushMutedChannels(), 'the mark stays, and the next synchronisation sends the list');
}, TOGGLE_PAUSE_MS);

/** Called after every change made on this device. */
function scheduleMutedSync(): void {
  writeStored(DIRTY, '1');
  pushSoon();
}
registerMutedSync(scheduleMutedSync);

async function reconcile() {
  if (hasUnsentChange()) return pushMutedChannels();

  const before = localList();
  const server = await api.muted();
  // A channel muted during the request is newer than the answer, whether it has been sent already or not.
  if (hasUnsentChange() || localList() !== before) return;

  const differs = server.length !== before.length || server.some(id => !before.includes(id));
  // Mutes from before the server kept them are carried over once.
  if (readStored(SYNCED) === null && server.length === 0 && before.length > 0) await pushMutedChannels();
  else if (differs) storeSettings({ mutedChannels: server });
  writeStored(SYNCED, '1');
}

/** Brings this device and the server to one list. Never fails. */
export function syncMutedChannels(): Promise<void> {
  return ignoreFailure(reconcile(), 'the next time tries again');
}

/** Does so whenever the other list may have changed unheard. Gives the function that ends it. */
export const startMutedSync = () => subscribeMissed(() => void syncMutedChannels());
