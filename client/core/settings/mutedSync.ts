import { createQueue, debounce, ignoreFailure } from '../async.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { withWindowLock } from '../platform/windowLock.ts';
import { api } from '../requests/api.ts';
import { getPersonalKey } from '../storage/personalKey.ts';
import { parseStored, readStored, writeStored } from '../storage/storage.ts';
import { getMsSince } from '../time/getMsSince.ts';
import { getSettings, registerMutedSync, storeSettings } from './settings.ts';

/** What was muted or unmuted here and has not reached the server. */
const unsentKey = () => getPersonalKey('quorvel:mutesDirty');
/** The mark of older versions, which noted only that something had changed. */
const SOMETHING = '1';
/** Set once this device and the server have agreed on a list. */
const syncedKey = () => getPersonalKey('quorvel:mutesSynced');
const TOGGLE_PAUSE_MS = 300;

/** By channel id, whether it is muted. */
type Changes = Readonly<Record<string, unknown>>;

const localList = () => getSettings().mutedChannels;

const unsent = (): Changes => ({ ...Object(parseStored(readStored(unsentKey()))) });

const keepUnsent = (changes: Changes) =>
  writeStored(unsentKey(), Object.keys(changes).length > 0 ? JSON.stringify(changes) : null);

/** Other devices mute channels too, so only what was changed here is laid over the server's list. */
function withChanges(list: readonly string[], changes: Changes): readonly string[] {
  const muted = Object.keys(changes).filter(id => changes[id] === true);
  return [...new Set([...list.filter(id => changes[id] !== false), ...muted])];
}

/** What makes the one list the other. */
const changesTo = (list: readonly string[], from: readonly string[]): Changes =>
  Object.fromEntries([...from.map(id => [id, false]), ...list.map(id => [id, true])]);

const isSame = (one: readonly string[], other: readonly string[]) =>
  one.length === other.length && one.every(id => other.includes(id));

/**
 * The server takes whole lists. Another device that had read it just before may replace it with a list that lacks what was
 * sent from here: so each device looks once more whether its changes are still there.
 */
const LOOK_AGAIN_MS = 2_000;
let lately: Changes = {};
let sentAt = 0;
const checkAgain = debounce(
  () => void ignoreFailure(pushMutedChannels(takeLately), 'they were there before'),
  LOOK_AGAIN_MS,
);

/** Nothing after a sleep: then another list may be a later choice on the other device. */
function takeLately(): Changes {
  const changes = lately;
  lately = {};
  return getMsSince(sentAt) < 2 * LOOK_AGAIN_MS ? changes : {};
}

const inThisWindow = createQueue();
/** One at a time, whichever window it is, so that none sends or shows a list that another has made old. */
const synchronising = (step: () => Promise<void>) =>
  inThisWindow(() => withWindowLock('mutes', 70_000, step));

/**
 * Sends what was changed here, and takes over what was changed elsewhere. `again` gives what was sent before and may be
 * gone. It is asked when its turn has come: what was sent meanwhile may have changed some of it back.
 */
export const pushMutedChannels = (again: () => Changes = () => ({})): Promise<void> =>
  synchronising(async () => {
    const { userId } = getSettings();
    const before = again();
    const server = await api.muted();
    // Mutes from before the server kept them, or from before their changes were noted, are carried over once.
    const isFirst = readStored(syncedKey()) === null && server.length === 0;
    if (isFirst || readStored(unsentKey()) === SOMETHING) keepUnsent(changesTo(localList(), server));
    const sent = { ...before, ...unsent() };
    const agreed = withChanges(server, sent);
    if (!isSame(agreed, server)) {
      await api.setMuted(agreed);
      lately = { ...lately, ...sent };
      sentAt = Date.now();
      checkAgain();
    }
    writeStored(syncedKey(), '1');

    const since = Object.entries(unsent()).filter(([id, isMuted]) => isMuted !== sent[id]);
    keepUnsent(Object.fromEntries(since));
    // Another window may have signed somebody else in meanwhile, whose settings these are by now.
    if (getSettings().userId !== userId) return;
    const list = withChanges(agreed, unsent());
    if (!isSame(list, localList())) storeSettings({ mutedChannels: list });
  });

/** Brings this device and the server to one list. Never fails. */
export const syncMutedChannels = (): Promise<void> =>
  ignoreFailure(pushMutedChannels(), 'what was changed stays noted, and the next time tries again');

const syncSoon = debounce(() => void syncMutedChannels(), TOGGLE_PAUSE_MS);

registerMutedSync((id, isMuted) => {
  // What was sent before is not looked for any more.
  if (id in lately) lately = { ...lately, [id]: isMuted };
  // The older mark already stands for the whole list.
  if (readStored(unsentKey()) !== SOMETHING) keepUnsent({ ...unsent(), [id]: isMuted });
  syncSoon();
});

/** Does so whenever the other list may have changed unheard. Gives the function that ends it. */
export const startMutedSync = () => subscribeMissed(() => void syncMutedChannels());
