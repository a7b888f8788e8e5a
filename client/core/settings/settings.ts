import { create } from 'zustand';
import { reuseIfEqual } from '../records/equalRecords.ts';
import { subscribePageUser } from '../requests/session/signedInUser.ts';
import { readStored, writeStored } from '../storage/storage.ts';
import {
  DEFAULT_SETTINGS,
  getPersonalFields,
  loadSettings,
  persistedSettings,
  SETTINGS_FIELDS,
  type SettingsRecord,
} from './settingsRecord.ts';
import { applyTheme } from './themes.ts';

export const SETTINGS_KEY = 'quorvel.settings';
const MAX_KNOWN_ACTIVITIES = 50;

type SettingsActions = {
  /**
   * False if the browser refused to store the last change, so that it will be lost with the page. The settings show this.
   */
  readonly isStored: boolean;
  readonly update: (change: Partial<SettingsRecord>) => void;
  readonly setCustomColor: (variable: string, color: string) => void;
  readonly toggleMuteChannel: (id: string) => void;
  /** The key is a user id, or a user id and `:stream` for that user's shared screen. */
  readonly setUserVolume: (key: string, volume: number) => void;
  readonly toggleUserMute: (userId: string) => void;
  readonly toggleUserVideo: (userId: string) => void;
  readonly toggleHiddenActivity: (name: string) => void;
  readonly rememberActivity: (name: string) => void;
  /** Resets everything except choices about people and privacy. */
  readonly reset: () => void;
  /** Applies the appearance to the document. */
  readonly apply: () => void;
};

/** Returns the list without the entry, or with it at the end. */
const toggle = (list: readonly string[], entry: string): readonly string[] =>
  list.includes(entry) ? list.filter(other => other !== entry) : [...list, entry];

let onMuteToggled = (_id: string, _isMuted: boolean): void => undefined;

/** `mutedSync.ts` registers itself here, so that the settings don't depend on requests. */
export function registerMutedSync(schedule: typeof onMuteToggled): void {
  onMuteToggled = schedule;
}

/** The stored text that this window has last read or written. */
let knownText = readStored(SETTINGS_KEY);

/** Returns the settings, including changes made in other windows. */
export function getSettings(): SettingsRecord {
  const text = readStored(SETTINGS_KEY);
  if (text !== null && text !== knownText) {
    knownText = text;
    const known = useSettings.getState();
    const stored = loadSettings(text);
    useSettings.setState(
      Object.fromEntries(SETTINGS_FIELDS.map(field => [field, reuseIfEqual(known[field], stored[field])])),
    );
    useSettings.getState().apply();
  }
  return useSettings.getState();
}

/** Changes and stores the settings without applying the appearance. */
export function storeSettings(change: Partial<SettingsRecord>): void {
  const text = JSON.stringify(persistedSettings({ ...getSettings(), ...change }));
  useSettings.setState(change);
  try {
    localStorage.setItem(SETTINGS_KEY, text);
    knownText = text;
    useSettings.setState({ isStored: true });
  } catch {
    useSettings.setState({ isStored: false });
  }
}

function storeAndApply(change: Partial<SettingsRecord>) {
  storeSettings(change);
  useSettings.getState().apply();
}

/** The user's preferences on this device. */
export const useSettings = create<SettingsRecord & SettingsActions>()((_set, get) => ({
  ...loadSettings(readStored(SETTINGS_KEY)),
  isStored: true,
  update: storeAndApply,
  setCustomColor: (variable, color) =>
    storeAndApply({ customColors: { ...getSettings().customColors, [variable]: color } }),
  toggleMuteChannel: id => {
    const mutedChannels = toggle(getSettings().mutedChannels, id);
    storeSettings({ mutedChannels });
    onMuteToggled(id, mutedChannels.includes(id));
  },
  setUserVolume: (key, volume) =>
    storeSettings({ userVolumes: { ...getSettings().userVolumes, [key]: volume } }),
  toggleUserMute: userId => storeSettings({ mutedUsers: toggle(getSettings().mutedUsers, userId) }),
  toggleUserVideo: userId =>
    storeSettings({ hiddenVideoUsers: toggle(getSettings().hiddenVideoUsers, userId) }),
  toggleHiddenActivity: name =>
    storeSettings({ hiddenActivities: toggle(getSettings().hiddenActivities, name) }),
  rememberActivity: name => {
    const known = getSettings().knownActivities;
    if (known.includes(name)) return;
    storeSettings({ knownActivities: [name, ...known].slice(0, MAX_KNOWN_ACTIVITIES) });
  },
  reset() {
    // Hidden activities and muted people are privacy settings, so they stay.
    storeAndApply({ ...DEFAULT_SETTINGS, ...getPersonalFields(getSettings()) });
  },
  apply: () => applyTheme(get()),
}));

// The last user's choices about people are stored until their next sign-in. The new user gets theirs back.
subscribePageUser(userId => {
  const last = getSettings();
  if (last.userId === userId) return;
  const getKeyFor = (id: string) => `${SETTINGS_KEY}:${id}`;
  // Settings without a user are from before the first sign-in, or from an older version. They now belong to this user.
  if (last.userId === '') return storeSettings({ userId });
  writeStored(getKeyFor(last.userId), JSON.stringify(getPersonalFields(last)));
  storeSettings({ ...getPersonalFields(loadSettings(readStored(getKeyFor(userId)))), userId });
});

// Another window has changed the settings.
globalThis.addEventListener?.('storage', ({ key }) => {
  if (key === SETTINGS_KEY) getSettings();
});
