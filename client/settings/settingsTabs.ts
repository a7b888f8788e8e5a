/*
 * Holds the navigation entries of the user's own settings and a line of help for their pages. Both
 * tables take their page IDs from the settings dialog, so an ID that the dialog doesn't know fails
 * to compile in either.
 */
import {
  Activity,
  Bell,
  Box,
  Columns3,
  Download,
  Gauge,
  Keyboard,
  Mic,
  Palette,
  ShieldCheck,
  User,
} from 'lucide-react';
import type { DialogProps } from '#core/navigation/screens.ts';
import type { SettingsNavItem } from './navigation/searchPages.ts';

/**
 * The dialog can be opened without naming a page, so the empty case is removed here.
 */
export type SettingsPage = NonNullable<DialogProps['settings']['page']>;

/**
 * Constants, so that the entries of a group have exactly the same heading.
 */
const USER = 'User Settings';
const APP = 'App Settings';

/**
 * Listed in this order within each group. Unlike the hints below, an array isn't checked for
 * completeness: a new page ID compiles without an entry here, and the page would then be missing
 * from this list.
 */
export const SETTINGS_TABS: readonly SettingsNavItem<SettingsPage>[] = [
  { id: 'profile', label: 'Profile', Icon: User, group: USER },
  { id: 'character', label: '3D Character', Icon: Box, group: USER },
  { id: 'account', label: 'Account & Security', Icon: ShieldCheck, group: USER },
  { id: 'appearance', label: 'Appearance', Icon: Palette, group: APP },
  { id: 'layout', label: 'Layout', Icon: Columns3, group: APP },
  { id: 'voice', label: 'Voice & Video', Icon: Mic, group: APP },
  { id: 'activity', label: 'Activity', Icon: Activity, group: APP },
  { id: 'notifications', label: 'Notifications', Icon: Bell, group: APP },
  { id: 'keybinds', label: 'Keybinds', Icon: Keyboard, group: APP },
  { id: 'performance', label: 'Performance', Icon: Gauge, group: APP },
  { id: 'updates', label: 'Software Update', Icon: Download, group: APP, className: 'apart' },
];

/** Describes what each page is for. The character page has its own text. */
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
