import { setMotionPreference } from './motion.ts';
import type { SettingsRecord } from './settingsRecord.ts';

/** Colours by CSS variable. */
export type Palette = Readonly<Record<string, string>>;

export const THEME_PALETTES = {
  dark: {
    '--bg-app': '#08070f',
    '--bg-rail': '#100e1c',
    '--bg-sidebar': '#161327',
    '--bg-main': '#191630',
    '--bg-panel': '#161327',
    '--bg-input': '#231f3d',
    '--bg-hover': '#272345',
    '--bg-active': '#332e57',
    '--text': '#f3effa',
    '--text-muted': '#b9b2cb',
    '--text-dim': '#9891b0',
    '--border': '#2b2747',
    '--shadow-color': '#030208',
  },
  light: {
    '--bg-app': '#efe5db',
    '--bg-rail': '#e8ddd2',
    '--bg-sidebar': '#fbf5ee',
    '--bg-main': '#fffaf4',
    '--bg-panel': '#fbf5ee',
    '--bg-input': '#f1e8de',
    '--bg-hover': '#ebe0d5',
    '--bg-active': '#dfd2c5',
    '--text': '#261d30',
    '--text-muted': '#584e64',
    '--text-dim': '#655a71',
    '--border': '#e4d8cb',
    '--shadow-color': '#5a4636',
  },
  amoled: {
    '--bg-app': '#000000',
    '--bg-rail': '#000000',
    '--bg-sidebar': '#070709',
    '--bg-main': '#0b0b0d',
    '--bg-panel': '#070709',
    '--bg-input': '#131216',
    '--bg-hover': '#18171c',
    '--bg-active': '#201f24',
    '--text': '#eceaf1',
    '--text-muted': '#a5a2ae',
    '--text-dim': '#8a8794',
    '--border': '#19181d',
    '--shadow-color': '#000000',
  },
} as const satisfies Record<string, Palette>;

/** Returns the colours of a theme. `custom` starts with the dark ones. */
export const themePalette = (theme: SettingsRecord['theme']): Palette =>
  THEME_PALETTES[theme === 'custom' ? 'dark' : theme];

/**
 * The settings offer seven colours for the theme `custom`. The others are mixed from these, so that text is as readable on a
 * light background as on a dark one. With the colours of a built-in theme, the mixtures match that theme.
 */
const FOLLOWING_COLORS = {
  '--bg-panel': 'var(--bg-sidebar)',
  '--bg-hover': 'color-mix(in oklab, var(--text) 3%, var(--bg-input))',
  '--bg-active': 'color-mix(in oklab, var(--text) 9%, var(--bg-input))',
  '--text-muted': 'color-mix(in oklab, var(--text) 79%, var(--bg-main))',
  '--text-dim': 'color-mix(in oklab, var(--text) 70%, var(--bg-main))',
  '--shadow-color': 'oklch(from var(--bg-app) calc(l * 0.5) c h)',
} as const satisfies Palette;

/** On a bright background with a strong colour, small labels need more of the text colour. */
const ON_BRIGHT = {
  '--text-muted': 'color-mix(in oklab, var(--text) 88%, var(--bg-main))',
  '--text-dim': 'color-mix(in oklab, var(--text) 80%, var(--bg-main))',
} as const satisfies Palette;

const getGround = (palette: Palette) =>
  textColorOnAccent(palette['--bg-main'] ?? '') === '#fff' ? 'dark' : 'light';

/** Returns the picked colours, and fills in the others. */
function customPalette(picked: Palette): Palette {
  if (Object.keys(picked).length === 0) return {};
  const isBright = getGround({ ...THEME_PALETTES.dark, ...picked }) === 'light';
  return { ...FOLLOWING_COLORS, ...(isBright && ON_BRIGHT), ...picked };
}

export const getPalette = ({ theme, customColors }: Pick<Appearance, 'theme' | 'customColors'>): Palette => ({
  ...themePalette(theme),
  ...(theme === 'custom' && customPalette(customColors)),
});

/** Returns the relative luminance from 0 (black) to 1 (white), or undefined for anything but a plain colour. */
function luminance(color: string): number | undefined {
  const [, ...channels] = /^#?([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(color) ?? [];
  if (channels.length === 0) return undefined;
  const [red = 0, green = 0, blue = 0] = channels.map(hex => {
    const value = Number.parseInt(hex, 16) / 255;
    return value <= 0.03928 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

export function textColorOnAccent(color: string): '#1d0f14' | '#fff' {
  const light = luminance(color);
  if (light === undefined) return '#fff';
  // Contrast ratios against the dark text, whose own luminance is 0.0095, and against white.
  return (light + 0.05) / 0.0595 > 1.05 / (light + 0.05) ? '#1d0f14' : '#fff';
}

/**
 * Below this contrast, areas and outlines in the accent colour can't be seen on the background. An example is a white
 * accent in the light theme.
 */
const FAINT = 1.6;

function isFaint(accent: string, ground: string): boolean {
  const [darker = 0, lighter = 1] = [luminance(accent) ?? 0, luminance(ground) ?? 1].sort((a, b) => a - b);
  return (lighter + 0.05) / (darker + 0.05) < FAINT;
}

type Appearance = Pick<
  SettingsRecord,
  | 'theme'
  | 'accent'
  | 'customColors'
  | 'fontSize'
  | 'density'
  | 'channelDensity'
  | 'fxBackdrop'
  | 'fxGlass'
  | 'fxGlow'
  | 'motion'
>;

/**
 * Applies the appearance to the document. The style sheet uses these variables and attributes for every
 * colour, density and effect.
 */
export function applyTheme(appearance: Appearance): void {
  const root = document.documentElement;
  const palette = getPalette(appearance);
  const variables = {
    ...palette,
    '--accent': appearance.accent,
    '--accent-hover': appearance.accent,
    '--on-accent': textColorOnAccent(appearance.accent),
  };
  for (const [name, color] of Object.entries(variables)) root.style.setProperty(name, color);

  root.dataset.theme = appearance.theme;
  root.dataset.ground = getGround(palette);
  root.dataset.accent = isFaint(appearance.accent, palette['--bg-main'] ?? '') ? 'faint' : 'clear';
  root.dataset.backdrop = appearance.fxBackdrop;
  root.dataset.glass = appearance.fxGlass ? 'on' : 'off';
  root.dataset.glow = appearance.fxGlow ? 'on' : 'off';
  root.style.colorScheme = root.dataset.ground;

  const { body } = document;
  body.style.fontSize = `${appearance.fontSize}px`;
  body.style.setProperty('--font-scale', String(appearance.fontSize / 15));
  body.dataset.density = appearance.density;
  body.dataset.channelDensity = appearance.channelDensity;

  setMotionPreference(appearance.motion);
}
