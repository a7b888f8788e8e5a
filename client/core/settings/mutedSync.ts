import { createQueue, debounce, ignoreFailure } from '../async.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { withWindowLock } from '../platform/windowLock.ts';
import { api } from '../requests/api.ts';
import { getPersonalKey } from '../storage/personalKey.ts';
import { parseStored, readStored, writeStored } from '../storage/storage.ts';
import { getMsSince } from '../time/getMsSince.ts';
import { getSettings, registerMutedSync, storeSettings } from './settings.ts';

/** Stores which channels were muted or unmuted here, until the server has received the changes. */
const unsentKey = () => getPersonalKey('quorvel:mutesDirty');
/** Stored by older versions in place of the changes. It only shows that something has changed. */
const LEGACY_MARK = '1';
/** Set when this device and the server have agreed on a list. */
const syncedKey = () => getPersonalKey('quorvel:mutesSynced');
const TOGGLE_PAUSE_MS = 300;

/** True for a muted and false for an unmuted channel, by id. */
type Changes = Readonly<Record<string, unknown>>;

const localList = () => getSettings().mutedChannels;

const readUnsent = (): Changes => ({ ...Object(parseStored(readStored(unsentKey()))) });

const saveUnsent = (changes: Changes) =>
  writeStored(unsentKey(), Object.keys(changes).length > 0 ? JSON.stringify(changes) : null);

/**
 * Applies changes to a list. Other devices mute channels, too, so the server's list only gets the
 * changes that were made here.
 */
function withChanges(list: readonly string[], changes: Changes): readonly string[] {
  const muted = Object.keys(changes).filter(id => changes[id] === true);
  return [...new Set([...list.filter(id => changes[id] !== false), ...muted])];
}

/** Returns the changes that turn `from` into `list`. */
const getChanges = (list: readonly string[], from: readonly string[]): Changes =>
  Object.fromEntries([...from.map(id => [id, false]), ...list.map(id => [id, true])]);

const isSame = (one: readonly string[], other: readonly string[]) =>
  one.length === other.length && one.every(id => other.includes(id));

/**
 * The server stores whole lists. Another device that loaded the list just before may replace it with one that lacks the
 * changes sent from here. So each device checks after a while if its changes are still there.
 */
const CHECK_AFTER_MS = 2_000;
let recentlySent: Changes = {};
let sentAt = 0;
const checkAgain = debounce(
  () => void ignoreFailure(pushMutedChannels(consumeRecentlySent), 'they have already been sent once'),
  CHECK_AFTER_MS,
);

/**
 * Returns the changes that were sent from here in the last few seconds. Returns nothing if the device has slept since:
 * another device may have undone them on purpose.
 */
function consumeRecentlySent(): Changes {
  const changes = recentlySent;
  recentlySent = {};
  return getMsSince(sentAt) < 2 * CHECK_AFTER_MS ? changes : {};
}

const enqueue = createQueue();
/** Runs one step at a time in all windows, so that none sends or shows an outdated list. */
const runAlone = (step: () => Promise<void>) => enqueue(() => withWindowLock('mutes', 70_000, step));

/**
 * Sends the changes made here, and takes over changes made elsewhere. `getEarlier` returns changes that were sent
 * before and may have been overwritten. It is called when this step's turn has come, because the user may undo
 * some of them before that.
 */
export const pushMutedChannels = (getEarlier: () => Changes = () => ({})): Promise<void> =>
  runAlone(async () => {
    const { userId } = getSettings();
    const before = getEarlier();
    const server = await api.muted();
    // The whole local list is sent once if this device has never synchronised and the server's list is empty, or if an
    // older version has changed the local list.
    const isFirst = readStored(syncedKey()) === null && server.length === 0;
    if (isFirst || readStored(unsentKey()) === LEGACY_MARK) saveUnsent(getChanges(localList(), server));
    const sent = { ...before, ...readUnsent() };
    const agreed = withChanges(server, sent);
    if (!isSame(agreed, server)) {
      await api.setMuted(agreed);
      recentlySent = { ...recentlySent, ...sent };
      sentAt = Date.now();
      checkAgain();
    }
    writeStored(syncedKey(), '1');

    const since = Object.entries(readUnsent()).filter(([id, isMuted]) => isMuted !== sent[id]);
    saveUnsent(Object.fromEntries(since));
    // Another window may have signed in someone else in the meantime. These settings belong to them now.
    if (getSettings().userId !== userId) return;
    const list = withChanges(agreed, readUnsent());
    if (!isSame(list, localList())) storeSettings({ mutedChannels: list });
  });

/** Synchronises this device's list with the server's. Never rejects. */
export const syncMutedChannels = (): Promise<void> =>
  ignoreFailure(pushMutedChannels(), 'the changes stay saved and are sent next time');

const syncSoon = debounce(() => void syncMutedChannels(), TOGGLE_PAUSE_MS);

registerMutedSync((id, isMuted) => {
  // The check for overwritten changes must expect the newest state.
  if (id in recentlySent) recentlySent = { ...recentlySent, [id]: isMuted };
  // An older version's mark already stands for the whole list.
  if (readStored(unsentKey()) !== LEGACY_MARK) saveUnsent({ ...readUnsent(), [id]: isMuted });
  syncSoon();
});

/** Synchronises whenever the server's list may have changed without an event. Returns a function that stops it. */
export const startMutedSync = () => subscribeMissed(() => void syncMutedChannels());
