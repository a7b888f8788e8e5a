import {
  anyText,
  type Check,
  color,
  flag,
  listOfValid,
  mapOfValid,
  number,
  oneOf,
  record,
  validOr,
} from '#rules/checks.ts';
import { parseStored } from '../storage/storage.ts';
import { DEFAULT_KEYBINDS, type KeybindMap } from './keybinds.ts';

/** Returns the stored value, or the default if there is none or it is invalid. */
const setting =
  <Value>(check: Check<Value>, byDefault: NoInfer<Value>): Check<Value> =>
  stored =>
    validOr(check, stored, byDefault);

const DEFAULT_ACCENT = '#ff8552';
/** The default accent of earlier versions. People who never chose an accent get the new default. */
const LEGACY_ACCENT = '#6d5cff';

const accent: Check<string> = (value, name) => {
  const chosen = color(value, name);
  return chosen.toLowerCase() === LEGACY_ACCENT ? DEFAULT_ACCENT : chosen;
};

/** Older records don't contain every action. */
const keybinds: Check<KeybindMap> = (value, name) => ({
  ...DEFAULT_KEYBINDS,
  ...mapOfValid(anyText)(value, name),
});

/**
 * All preferences on this device, with their defaults. They are stored in this order. Only `mutedChannels` is also stored
 * on the server.
 */
const settingsRecord = record({
  theme: setting(oneOf('dark', 'light', 'amoled', 'custom'), 'dark'),
  /** `#` and six hexadecimal digits. */
  accent: setting(accent, DEFAULT_ACCENT),
  density: setting(oneOf('cozy', 'compact'), 'cozy'),
  /** In pixels. */
  fontSize: setting(number, 14),
  /** Unused, but still part of stored records. */
  navPosition: setting(anyText, 'top'),
  channelsSide: setting(oneOf('left', 'right'), 'left'),
  membersSide: setting(oneOf('left', 'right'), 'right'),
  showMembers: setting(flag, true),
  showActivity: setting(flag, false),
  /** Widths in pixels, by user id and panel name. */
  sidebarWidths: setting(mapOfValid(mapOfValid(number)), {}),
  channelDensity: setting(oneOf('comfortable', 'compact'), 'comfortable'),
  showSectionLabels: setting(flag, true),
  /** Colours by CSS variable. Only used by the theme `custom`. */
  customColors: setting(mapOfValid(anyText), {}),
  /** Empty for the system's default device. */
  inputDeviceId: setting(anyText, ''),
  /** Empty for the system's default device. */
  outputDeviceId: setting(anyText, ''),
  noiseSuppression: setting(flag, true),
  micGateThreshold: setting(number, 0.12),
  sounds: setting(flag, true),
  /** From 0 to 1. */
  soundVolume: setting(number, 0.8),
  soundboardVolume: setting(number, 1),
  desktopNotifications: setting(flag, true),
  gameActivityNotifications: setting(flag, true),
  buzzNotifications: setting(flag, true),
  notifyMentionsOnly: setting(flag, false),
  reactionNotifications: setting(flag, true),
  groupNotifications: setting(flag, true),
  botNotifications: setting(oneOf('digest', 'all', 'off'), 'digest'),
  suggestionAlerts: setting(oneOf('all', 'mine', 'off'), 'all'),
  /** Ids of channels and direct conversations. */
  mutedChannels: setting(listOfValid(anyText), []),
  /** Volumes by user id, or by user id and `:stream` for that user's shared screen. 1 is normal. */
  userVolumes: setting(mapOfValid(number), {}),
  mutedUsers: setting(listOfValid(anyText), []),
  hiddenVideoUsers: setting(listOfValid(anyText), []),
  screenResolution: setting(oneOf('720', '1080', '1440', 'source'), '1080'),
  screenFps: setting(oneOf(30, 60, 120), 60),
  shareAppAudio: setting(flag, false),
  cameraResolution: setting(oneOf('480', '720', '1080'), '1080'),
  cameraFps: setting(oneOf(15, 30, 60), 30),
  shareActivity: setting(flag, true),
  hiddenActivities: setting(listOfValid(anyText), []),
  /** Newest first. */
  knownActivities: setting(listOfValid(anyText), []),
  keybinds: setting(keybinds, DEFAULT_KEYBINDS),
  motion: setting(oneOf('system', 'reduce'), 'system'),
  show3dCharacters: setting(flag, true),
  gifAutoplay: setting(oneOf('always', 'hover'), 'always'),
  roomQuality: setting(oneOf('high', 'medium', 'low'), 'high'),
  /** Seconds between two checks for running games. 0 turns them off. */
  activityScanSeconds: setting(oneOf(8, 30, 60, 0), 8),
  backgroundPowerSave: setting(flag, true),
  fxBackdrop: setting(oneOf('animated', 'still', 'off'), 'animated'),
  fxGlass: setting(flag, true),
  fxGlow: setting(flag, true),
});

export type SettingsRecord = Readonly<ReturnType<typeof settingsRecord>>;

export const DEFAULT_SETTINGS: SettingsRecord = settingsRecord({}, 'settings');

const SETTINGS_FIELDS = Object.keys(DEFAULT_SETTINGS) as readonly (keyof SettingsRecord)[];

/** Choices that other users of this device must not see. All other settings apply to everyone who uses it. */
const PERSONAL_FIELDS = [
  'mutedChannels',
  'userVolumes',
  'mutedUsers',
  'hiddenVideoUsers',
  'shareActivity',
  'hiddenActivities',
  'knownActivities',
] as const satisfies readonly (keyof SettingsRecord)[];

export const getPersonalFields = (settings: SettingsRecord): Partial<SettingsRecord> =>
  Object.fromEntries(PERSONAL_FIELDS.map(field => [field, settings[field]]));

/** Returns only the settings, without anything else that the object contains. */
export function persistedSettings(state: SettingsRecord): SettingsRecord {
  return Object.fromEntries(SETTINGS_FIELDS.map(field => [field, state[field]])) as SettingsRecord;
}

/** Returns the settings in a stored text. Missing and invalid ones get their default. */
export const loadSettings = (stored: string | null): SettingsRecord =>
  validOr(settingsRecord, parseStored(stored), DEFAULT_SETTINGS);
