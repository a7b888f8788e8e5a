import { create } from 'zustand';
import { readStored } from '../storage.ts';
import { DEFAULT_SETTINGS, persistedSettings, readSettings, type SettingsRecord } from './settingsRecord.ts';
import { applyTheme } from './themes.ts';

export const SETTINGS_KEY = 'quorvel.settings';
const KNOWN_ACTIVITIES_KEPT = 50;

type SettingsActions = {
  readonly update: (change: Partial<SettingsRecord>) => void;
  readonly setCustomColor: (variable: string, color: string) => void;
  readonly toggleMuteChannel: (id: string) => void;
  /** The key is a user id, or a user id and `:stream` for that user's shared screen. */
  readonly setUserVolume: (key: string, volume: number) => void;
  readonly toggleUserMute: (userId: string) => void;
  readonly toggleUserVideo: (userId: string) => void;
  readonly toggleHiddenActivity: (name: string) => void;
  readonly rememberActivity: (name: string) => void;
  readonly reset: () => void;
  /** Writes the look into the document. */
  readonly apply: () => void;
};

/** The list without the entry, or with it at the end. */
const toggled = (list: readonly string[], entry: string): readonly string[] =>
  list.includes(entry) ? list.filter(other => other !== entry) : [...list, entry];

let onMutesToggled = (): void => undefined;

/** The synchronisation of mutes with the server registers itself here, so that the settings need no requests. */
export function registerMutedSync(schedule: () => void): void {
  onMutesToggled = schedule;
}

/** The user's preferences on this device; every change is stored at once. */
export const useSettings = create<SettingsRecord & SettingsActions>()((set, get) => {
  /** A storage that refuses the record is the caller's to report: the change would be gone after a reload. */
  const store = (change: Partial<SettingsRecord>) => {
    set(change);
    localStorage.setItem(SETTINGS_KEY, JSON.stringify(persistedSettings(get())));
  };
  const storeAndApply = (change: Partial<SettingsRecord>) => {
    store(change);
    get().apply();
  };
  return {
    ...readSettings(readStored(SETTINGS_KEY)),
    update: storeAndApply,
    setCustomColor: (variable, color) =>
      storeAndApply({ customColors: { ...get().customColors, [variable]: color } }),
    toggleMuteChannel: id => {
      store({ mutedChannels: toggled(get().mutedChannels, id) });
      onMutesToggled();
    },
    setUserVolume: (key, volume) => store({ userVolumes: { ...get().userVolumes, [key]: volume } }),
    toggleUserMute: userId => store({ mutedUsers: toggled(get().mutedUsers, userId) }),
    toggleUserVideo: userId => store({ hiddenVideoUsers: toggled(get().hiddenVideoUsers, userId) }),
    toggleHiddenActivity: name => store({ hiddenActivities: toggled(get().hiddenActivities, name) }),
    rememberActivity: name => {
      const known = get().knownActivities;
      if (!known.includes(name)) store({ knownActivities: [name, ...known].slice(0, KNOWN_ACTIVITIES_KEPT) });
    },
    reset: () => storeAndApply(DEFAULT_SETTINGS),
    apply: () => applyTheme(get()),
  };
});
