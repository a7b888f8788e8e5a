import type { DialogProps } from '#core/navigation/screens.ts';
import type { SettingsNavItem } from './navigation/searchPages.ts';

export type SettingsPage = NonNullable<DialogProps['settings']['page']>;

const USER = 'User Settings';
const APP = 'App Settings';

/** All pages of the user's settings. */
export const SETTINGS_TABS: readonly SettingsNavItem<SettingsPage>[] = [
  { id: 'profile', label: 'Profile', icon: 'user', group: USER },
  { id: 'character', label: '3D Character', icon: 'cube', group: USER },
  { id: 'account', label: 'Account & Security', icon: 'shield', group: USER },
  { id: 'appearance', label: 'Appearance', icon: 'palette', group: APP },
  { id: 'layout', label: 'Layout', icon: 'layout', group: APP },
  { id: 'voice', label: 'Voice & Video', icon: 'mic', group: APP },
  { id: 'activity', label: 'Activity', icon: 'activity', group: APP },
  { id: 'notifications', label: 'Notifications', icon: 'bell', group: APP },
  { id: 'keybinds', label: 'Keybinds', icon: 'keyboard', group: APP },
  { id: 'performance', label: 'Performance', icon: 'gauge', group: APP },
  { id: 'updates', label: 'Software Update', icon: 'download', group: APP, className: 'apart' },
];

/** What each page is for. The character page has its own text. */
export const SETTINGS_TAB_HINTS: Readonly<Record<Exclude<SettingsPage, 'character'>, string>> = {
  profile: 'How others see you: avatar, banner, name, badge and bio.',
  account: 'Your login, password, email verification and MFA.',
  appearance: 'Theme, accent colour, density and text size.',
  layout: 'Arrange panels and pick a layout template.',
  voice: 'Microphone, speakers, camera and noise gate.',
  activity: 'Choose which games and apps show on your profile.',
  notifications: 'Sounds, ringtone and alerts worth your attention.',
  keybinds: 'Shortcuts for the things you do most.',
  performance: 'Animations, graphics and memory: make Quorvel lighter on slower PCs.',
  updates: 'Check for and install the latest Quorvel.',
};
