import { debounce, ignoreFailure } from '../async.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { api } from '../requests/api.ts';
import { getPersonalKey } from '../storage/personalKey.ts';
import { readStored, writeStored } from '../storage/storage.ts';
import { registerMutedSync, storeSettings, useSettings } from './settings.ts';

/** Set until the server has received the last change made here. */
const unsentKey = () => getPersonalKey('quorvel:mutesDirty');
/** Set when this device and the server have agreed on a list. */
const syncedKey = () => getPersonalKey('quorvel:mutesSynced');
const TOGGLE_PAUSE_MS = 300;

const hasUnsent = () => readStored(unsentKey()) !== null;

/** Replaces the server's list of muted channels with the one of this device. */
export async function pushMutedChannels(): Promise<void> {
  await api.setMuted(useSettings.getState().mutedChannels);
  writeStored(unsentKey(), null);
}

async function sync(): Promise<void> {
  if (hasUnsent()) return pushMutedChannels();
  const muted = await api.muted();
  // The user has muted or unmuted a channel in the meantime.
  if (hasUnsent()) return;
  const { mutedChannels } = useSettings.getState();
  const isFirst = readStored(syncedKey()) === null;
  if (isFirst && muted.length === 0 && mutedChannels.length > 0) await pushMutedChannels();
  else if (muted.length !== mutedChannels.length || muted.some(id => !mutedChannels.includes(id)))
    storeSettings({ mutedChannels: muted });
  writeStored(syncedKey(), '1');
}

/** Sends changes made here, or takes over the server's list if there are none. Never rejects. */
export const syncMutedChannels = (): Promise<void> =>
  ignoreFailure(sync(), 'the changes stay saved and are sent next time');

const pushSoon = debounce(
  () => void ignoreFailure(pushMutedChannels(), 'the next synchronisation sends them'),
  TOGGLE_PAUSE_MS,
);

registerMutedSync(() => {
  writeStored(unsentKey(), '1');
  pushSoon();
});

/** Synchronises whenever the server's list may have changed without an event. Returns a function that stops it. */
export const startMutedSync = () => subscribeMissed(() => void syncMutedChannels());
