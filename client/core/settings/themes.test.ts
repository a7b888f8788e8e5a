// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { CUSTOM_COLOR_VARS, performancePresetOf } from '#settings/presets.ts';
import { DEFAULT_SETTINGS } from './settingsRecord.ts';
import { applyTheme, textColorOnAccent, themePalette } from './themes.ts';

// The text with the higher contrast wins: `#6d5cff` has a luminance of about 0.18, so white
// reaches 4.5 and the dark text only 3.9. `red` and `#fa5` lack six hexadecimal digits, so they
// have no luminance and fall back to white.
test.each([
  ['#ff8552', '#1d0f14'],
  ['FF8552', '#1d0f14'],
  ['#6d5cff', '#fff'],
  ['#ffffff', '#1d0f14'],
  ['#000000', '#fff'],
  ['red', '#fff'],
  ['#fa5', '#fff'],
])('text on the accent %s is %s', (accent, text) => {
  expect(textColorOnAccent(accent)).toBe(text);
});

test('marks an accent that is hard to see on the background', () => {
  const accentOn = (theme: 'dark' | 'light', accent: string) => {
    applyTheme({ ...DEFAULT_SETTINGS, theme, accent });
    return document.documentElement.dataset.accent;
  };
  // White has a contrast of about 1.04 with the light `--bg-main`, below the limit of 1.6. The
  // default accent reaches about 2.3 there.
  expect(accentOn('light', '#ffffff')).toBe('faint');
  expect(accentOn('dark', '#ffffff')).toBe('clear');
  expect(accentOn('dark', '#000000')).toBe('faint');
  expect(accentOn('light', DEFAULT_SETTINGS.accent)).toBe('clear');
});

test('effects that match no preset count as custom', () => {
  expect(performancePresetOf({ fxBackdrop: 'off', fxGlass: false, fxGlow: false })).toBe('lite');
  // Glass is off as in `lite`, but one matching effect isn't enough.
  expect(performancePresetOf({ fxBackdrop: 'still', fxGlass: false, fxGlow: true })).toBe('custom');
});

test('a custom theme starts with the dark colours, and has none of them left when every colour is picked', () => {
  const dark = Object.entries(themePalette('dark'));
  const remaining = (customColors: Record<string, string>) => {
    applyTheme({ ...DEFAULT_SETTINGS, theme: 'custom', customColors });
    return dark.filter(([name, color]) => document.documentElement.style.getPropertyValue(name) === color);
  };
  expect(remaining({})).toEqual(dark);
  // Colours that aren't picked become mixtures of the picked ones, so their dark values disappear
  // too.
  expect(remaining(Object.fromEntries(CUSTOM_COLOR_VARS.map(name => [name, '#fafafa'])))).toEqual([]);
});

test('a custom theme shows every stored colour, and keeps its glass on a mixture of dark and light backgrounds', () => {
  // `--bg-panel` normally follows `--bg-sidebar`. A stored value must win, which works because
  // picked colours are spread last.
  const customColors = { '--text': '#c04040', '--bg-input': '#f0f0f0', '--bg-panel': '#ff0000' };
  applyTheme({ ...DEFAULT_SETTINGS, theme: 'custom', customColors });
  const { style, dataset } = document.documentElement;
  const shown = Object.keys(customColors).map(name => [name, style.getPropertyValue(name)]);
  expect([Object.fromEntries(shown), dataset.glass]).toEqual([customColors, 'on']);
});
