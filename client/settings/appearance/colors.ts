import type { SettingsRecord } from '#core/settings/settingsRecord.ts';
import type { CUSTOM_COLOR_VARS } from '../presets.ts';

/** Offered wherever users choose a colour for themselves. */
export const ACCENT_SWATCHES = [
  '#6d5cff',
  '#3ba55d',
  '#e23b3b',
  '#e2a23b',
  '#a23be2',
  '#3bc9e2',
  '#e23b9a',
] as const;

/** Listed in the order of the settings page. */
export const THEME_LABELS: Readonly<Record<SettingsRecord['theme'], string>> = {
  dark: 'Dark',
  light: 'Light',
  amoled: 'AMOLED',
  custom: 'Custom',
};

export const CUSTOM_COLOR_LABELS: Readonly<Record<(typeof CUSTOM_COLOR_VARS)[number], string>> = {
  '--bg-app': 'App background',
  '--bg-rail': 'Top bar',
  '--bg-sidebar': 'Sidebar',
  '--bg-main': 'Chat area',
  '--bg-input': 'Inputs',
  '--text': 'Text',
  '--border': 'Borders',
};
