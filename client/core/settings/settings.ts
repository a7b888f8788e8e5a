import { create } from 'zustand';
import { subscribePageUser } from '../requests/session/signedInUser.ts';
import { readStored, writeStored } from '../storage/storage.ts';
import {
  DEFAULT_SETTINGS,
  getPersonalFields,
  loadSettings,
  persistedSettings,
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

let onMuteToggled = (): void => undefined;

/** `mutedSync.ts` registers itself here, so that the settings don't depend on requests. */
export function registerMutedSync(schedule: typeof onMuteToggled): void {
  onMuteToggled = schedule;
}

/** Changes and stores the settings without applying the appearance. */
export function storeSettings(change: Partial<SettingsRecord>): void {
  useSettings.setState(change);
  try {
    localStorage.setItem(SETTINGS_KEY, JSON.stringify(persistedSettings(useSettings.getState())));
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
    storeAndApply({ customColors: { ...get().customColors, [variable]: color } }),
  toggleMuteChannel: id => {
    storeSettings({ mutedChannels: toggle(get().mutedChannels, id) });
    onMuteToggled();
  },
  setUserVolume: (key, volume) => storeSettings({ userVolumes: { ...get().userVolumes, [key]: volume } }),
  toggleUserMute: userId => storeSettings({ mutedUsers: toggle(get().mutedUsers, userId) }),
  toggleUserVideo: userId => storeSettings({ hiddenVideoUsers: toggle(get().hiddenVideoUsers, userId) }),
  toggleHiddenActivity: name => storeSettings({ hiddenActivities: toggle(get().hiddenActivities, name) }),
  rememberActivity: name => {
    const known = get().knownActivities;
    if (known.includes(name)) return;
    storeSettings({ knownActivities: [name, ...known].slice(0, MAX_KNOWN_ACTIVITIES) });
  },
  reset() {
    // Hidden activities and muted people are privacy settings, so they stay.
    storeAndApply({ ...DEFAULT_SETTINGS, ...getPersonalFields(get()) });
  },
  apply: () => applyTheme(get()),
}));

/** The storage key for the id of the last user on this device. */
const LAST_USER_KEY = 'quorvel:settingsUser';

// When someone else signs in, the last user's private choices are stored until their next sign-in.
subscribePageUser(userId => {
  const lastUserId = readStored(LAST_USER_KEY) ?? userId;
  writeStored(LAST_USER_KEY, userId);
  if (lastUserId === userId) return;
  const getKeyFor = (id: string) => `${SETTINGS_KEY}:${id}`;
  writeStored(getKeyFor(lastUserId), JSON.stringify(getPersonalFields(useSettings.getState())));
  storeSettings(getPersonalFields(loadSettings(readStored(getKeyFor(userId)))));
});

// Another window has changed the settings.
globalThis.addEventListener?.('storage', ({ key }) => {
  if (key !== SETTINGS_KEY) return;
  useSettings.setState(loadSettings(readStored(SETTINGS_KEY)));
  useSettings.getState().apply();
});
