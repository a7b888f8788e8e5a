import { create } from 'zustand';
import { readStored } from '../storage.ts';
import { DEFAULT_SETTINGS, loadSettings, persistedSettings, type SettingsRecord } from './settingsRecord.ts';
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

/** Merges a change in and stores the record, without touching the look. A refused write is the caller's to report. */
export function storeSettings(change: Partial<SettingsRecord>): void {
  useSettings.setState(change);
  localStorage.setItem(SETTINGS_KEY, JSON.stringify(persistedSettings(useSettings.getState())));
}

function storeAndApply(change: Partial<SettingsRecord>) {
  storeSettings(change);
  useSettings.getState().apply();
}

/** The user's preferences on this device. */
export const useSettings = create<SettingsRecord & SettingsActions>()((_set, get) => ({
  ...loadSettings(readStored(SETTINGS_KEY)),
  update: storeAndApply,
  setCustomColor: (variable, color) =>
    storeAndApply({ customColors: { ...get().customColors, [variable]: color } }),
  toggleMuteChannel: id => {
    storeSettings({ mutedChannels: toggled(get().mutedChannels, id) });
    onMutesToggled();
  },
  setUserVolume: (key, volume) => storeSettings({ userVolumes: { ...get().userVolumes, [key]: volume } }),
  toggleUserMute: userId => storeSettings({ mutedUsers: toggled(get().mutedUsers, userId) }),
  toggleUserVideo: userId => storeSettings({ hiddenVideoUsers: toggled(get().hiddenVideoUsers, userId) }),
  toggleHiddenActivity: name => storeSettings({ hiddenActivities: toggled(get().hiddenActivities, name) }),
  rememberActivity: name => {
    const known = get().knownActivities;
    if (known.includes(name)) return;
    storeSettings({ knownActivities: [name, ...known].slice(0, KNOWN_ACTIVITIES_KEPT) });
  },
  reset: () => storeAndApply(DEFAULT_SETTINGS),
  apply: () => applyTheme(get()),
}));
