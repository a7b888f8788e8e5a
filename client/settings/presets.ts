/*
 * Holds the ready-made layouts and performance levels, and tells which performance level the
 * current settings match. Presets are plain sets of setting values, and no record of the chosen
 * one is kept here. A preset counts as active when all its values are found in the settings, so
 * the match follows any later change to a single setting.
 */
import type { SettingsRecord } from '#core/settings/settingsRecord.ts';

/** Colours that users can change in the custom theme. */
export const CUSTOM_COLOR_VARS = [
  '--bg-app',
  '--bg-rail',
  '--bg-sidebar',
  '--bg-main',
  '--bg-input',
  '--text',
  '--border',
] as const;

type LayoutPreset = {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  /** Settings that a preset doesn't contain stay as they are. */
  readonly settings: Partial<SettingsRecord>;
};

/**
 * The presets without a member list leave out `membersSide`, so the user's side is kept for when
 * the list is shown again. Any two presets differ in a field that both contain, so settings can't
 * match more than one of them.
 */
export const LAYOUT_PRESETS: readonly LayoutPreset[] = [
  {
    id: 'quorvel',
    name: 'Quorvel',
    description: 'Channels left · members right',
    settings: {
      channelsSide: 'left',
      membersSide: 'right',
      showMembers: true,
      density: 'cozy',
      theme: 'dark',
    },
  },
  {
    id: 'focus',
    name: 'Focus',
    description: 'Channels left · no members',
    settings: { channelsSide: 'left', showMembers: false, density: 'cozy', theme: 'dark' },
  },
  {
    id: 'mirror',
    name: 'Mirror',
    description: 'Channels right · members left',
    settings: {
      channelsSide: 'right',
      membersSide: 'left',
      showMembers: true,
      density: 'cozy',
      theme: 'dark',
    },
  },
  {
    id: 'compact',
    name: 'Compact',
    description: 'Dense messages · members right',
    settings: {
      channelsSide: 'left',
      membersSide: 'right',
      showMembers: true,
      density: 'compact',
      theme: 'dark',
    },
  },
  {
    id: 'midnight',
    name: 'Midnight',
    description: 'AMOLED black theme',
    settings: {
      channelsSide: 'left',
      membersSide: 'right',
      showMembers: true,
      density: 'cozy',
      theme: 'amoled',
    },
  },
  {
    id: 'daylight',
    name: 'Daylight',
    description: 'Light theme · no members',
    settings: { channelsSide: 'left', showMembers: false, density: 'cozy', theme: 'light' },
  },
  {
    id: 'reading',
    name: 'Reading',
    description: 'Light · channels right · members left',
    settings: {
      channelsSide: 'right',
      membersSide: 'left',
      showMembers: true,
      density: 'cozy',
      theme: 'light',
    },
  },
];

/**
 * The fields that a performance preset sets. All three are required, so applying one preset leaves
 * nothing over from another.
 */
type Effects = Pick<SettingsRecord, 'fxBackdrop' | 'fxGlass' | 'fxGlow'>;

/**
 * `as const` keeps the ids as literal types, which `performancePresetOf` uses for its return type,
 * and `satisfies` still checks the values. The three combinations must stay different: the search
 * returns the first match, so a duplicate further down would never be found. For example, still,
 * true and true give `balanced`, while still, false and true give `custom`.
 */
export const PERFORMANCE_PRESETS = [
  { id: 'full', fxBackdrop: 'animated', fxGlass: true, fxGlow: true },
  { id: 'balanced', fxBackdrop: 'still', fxGlass: true, fxGlow: true },
  { id: 'lite', fxBackdrop: 'off', fxGlass: false, fxGlow: false },
] as const satisfies readonly (Effects & { id: string })[];

/** True if the settings have all values of a preset. Other settings are ignored. */
export const hasPreset = (record: Partial<SettingsRecord>, preset: Partial<SettingsRecord>): boolean =>
  Object.entries(preset).every(([field, value]) => record[field as keyof SettingsRecord] === value);

/** Returns the preset that matches the effects, or `custom`. */
export const performancePresetOf = (record: Effects): (typeof PERFORMANCE_PRESETS)[number]['id'] | 'custom' =>
  PERFORMANCE_PRESETS.find(({ id: _, ...effects }) => hasPreset(record, effects))?.id ?? 'custom';
