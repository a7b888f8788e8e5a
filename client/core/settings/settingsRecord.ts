import { DEFAULT_KEYBINDS, type KeybindMap } from './keybinds.ts';

/** All preferences on this device. Only `mutedChannels` is also stored on the server. */
export type SettingsRecord = {
  readonly theme: 'dark' | 'light' | 'amoled' | 'custom';
  /** `#` and six hexadecimal digits. */
  readonly accent: string;
  readonly density: 'cozy' | 'compact';
  /** In pixels. */
  readonly fontSize: number;
  /** Unused, but still part of stored records. */
  readonly navPosition: string;
  readonly channelsSide: 'left' | 'right';
  readonly membersSide: 'left' | 'right';
  readonly showMembers: boolean;
  readonly showActivity: boolean;
  /** Widths in pixels, by user id and panel name. */
  readonly sidebarWidths: Readonly<Record<string, Readonly<Record<string, number>>>>;
  readonly channelDensity: 'comfortable' | 'compact';
  readonly showSectionLabels: boolean;
  /** Colours by style variable. Only used by the theme `custom`. */
  readonly customColors: Readonly<Record<string, string>>;
  /** Empty for the system's default device. */
  readonly inputDeviceId: string;
  /** Empty for the system's default device. */
  readonly outputDeviceId: string;
  readonly noiseSuppression: boolean;
  readonly micGateThreshold: number;
  readonly sounds: boolean;
  /** From 0 to 1. */
  readonly soundVolume: number;
  readonly soundboardVolume: number;
  readonly desktopNotifications: boolean;
  readonly gameActivityNotifications: boolean;
  readonly buzzNotifications: boolean;
  readonly notifyMentionsOnly: boolean;
  readonly reactionNotifications: boolean;
  readonly groupNotifications: boolean;
  readonly botNotifications: 'digest' | 'all' | 'off';
  readonly suggestionAlerts: 'all' | 'mine' | 'off';
  /** Ids of channels and direct conversations. */
  readonly mutedChannels: readonly string[];
  /** Volumes by user id, or by user id and `:stream` for that user's shared screen. 1 is normal. */
  readonly userVolumes: Readonly<Record<string, number>>;
  readonly mutedUsers: readonly string[];
  readonly hiddenVideoUsers: readonly string[];
  readonly screenResolution: '720' | '1080' | '1440' | 'source';
  readonly screenFps: 30 | 60 | 120;
  readonly shareAppAudio: boolean;
  readonly cameraResolution: '480' | '720' | '1080';
  readonly cameraFps: 15 | 30 | 60;
  readonly shareActivity: boolean;
  readonly hiddenActivities: readonly string[];
  /** Newest first. */
  readonly knownActivities: readonly string[];
  readonly keybinds: KeybindMap;
  readonly motion: 'system' | 'reduce';
  readonly show3dCharacters: boolean;
  readonly gifAutoplay: 'always' | 'hover';
  readonly roomQuality: 'high' | 'medium' | 'low';
  /** Seconds between two checks for running games. 0 turns them off. */
  readonly activityScanSeconds: 8 | 30 | 60 | 0;
  readonly backgroundPowerSave: boolean;
  readonly fxBackdrop: 'animated' | 'still' | 'off';
  readonly fxGlass: boolean;
  readonly fxGlow: boolean;
  /** The user that the `PERSONAL_FIELDS` belong to. Empty until someone has signed in. */
  readonly userId: string;
};

/** Choices about people and privacy. All other settings belong to the device, and apply to everyone who uses it. */
const PERSONAL_FIELDS = [
  'mutedChannels',
  'userVolumes',
  'mutedUsers',
  'hiddenVideoUsers',
  'shareActivity',
  'hiddenActivities',
  'knownActivities',
  'userId',
] as const satisfies readonly (keyof SettingsRecord)[];

export const getPersonalFields = (record: SettingsRecord): Partial<SettingsRecord> =>
  Object.fromEntries(PERSONAL_FIELDS.map(field => [field, record[field]]));

const DEFAULT_ACCENT = '#ff8552';
/** The default accent of earlier versions. People who never chose an accent get the new default. */
const LEGACY_ACCENT = '#6d5cff';

/** The fields are stored in this order. */
export const DEFAULT_SETTINGS: SettingsRecord = {
  theme: 'dark',
  accent: DEFAULT_ACCENT,
  density: 'cozy',
  fontSize: 14,
  navPosition: 'top',
  channelsSide: 'left',
  membersSide: 'right',
  showMembers: true,
  showActivity: false,
  sidebarWidths: {},
  channelDensity: 'comfortable',
  showSectionLabels: true,
  customColors: {},
  inputDeviceId: '',
  outputDeviceId: '',
  noiseSuppression: true,
  micGateThreshold: 0.12,
  sounds: true,
  soundVolume: 0.8,
  soundboardVolume: 1,
  desktopNotifications: true,
  gameActivityNotifications: true,
  buzzNotifications: true,
  notifyMentionsOnly: false,
  reactionNotifications: true,
  groupNotifications: true,
  botNotifications: 'digest',
  suggestionAlerts: 'all',
  mutedChannels: [],
  userVolumes: {},
  mutedUsers: [],
  hiddenVideoUsers: [],
  screenResolution: '1080',
  screenFps: 60,
  shareAppAudio: false,
  cameraResolution: '1080',
  cameraFps: 30,
  shareActivity: true,
  hiddenActivities: [],
  knownActivities: [],
  keybinds: DEFAULT_KEYBINDS,
  motion: 'system',
  show3dCharacters: true,
  gifAutoplay: 'always',
  roomQuality: 'high',
  activityScanSeconds: 8,
  backgroundPowerSave: true,
  fxBackdrop: 'animated',
  fxGlass: true,
  fxGlow: true,
  userId: '',
};

export const SETTINGS_FIELDS = Object.keys(DEFAULT_SETTINGS) as readonly (keyof SettingsRecord)[];

/** Returns only the settings, without anything else that the object contains. */
export function persistedSettings(state: SettingsRecord): SettingsRecord {
  return Object.fromEntries(SETTINGS_FIELDS.map(field => [field, state[field]])) as SettingsRecord;
}

/** Types of the entries in each of these records. */
const ENTRY_TYPES: { readonly [Field in keyof SettingsRecord]?: string } = {
  sidebarWidths: 'object',
  customColors: 'string',
  userVolumes: 'number',
  keybinds: 'string',
};

/** Returns the stored value without entries of a wrong type, or undefined if it doesn't match the default's type. */
function validateField(field: keyof SettingsRecord, value: unknown): unknown {
  const model = DEFAULT_SETTINGS[field];
  if (Array.isArray(model)) {
    return Array.isArray(value) ? value.filter(entry => typeof entry === 'string') : undefined;
  }
  if (typeof value !== typeof model || value === null) return undefined;
  if (typeof value !== 'object') return value;
  return Object.fromEntries(
    Object.entries(value).filter(([, entry]) => entry !== null && typeof entry === ENTRY_TYPES[field]),
  );
}

/** Returns the settings in a stored text. Missing and invalid ones get their default. */
export function loadSettings(stored: string | null): SettingsRecord {
  if (stored === null) return DEFAULT_SETTINGS;
  try {
    const found = JSON.parse(stored);
    const record = Object.fromEntries(
      SETTINGS_FIELDS.map(field => [field, validateField(field, found[field]) ?? DEFAULT_SETTINGS[field]]),
    ) as SettingsRecord;
    return {
      ...record,
      keybinds: { ...DEFAULT_KEYBINDS, ...record.keybinds },
      accent: record.accent.toLowerCase() === LEGACY_ACCENT ? DEFAULT_ACCENT : record.accent,
    };
  } catch {
    return DEFAULT_SETTINGS;
  }
}
