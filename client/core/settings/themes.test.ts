// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { CUSTOM_COLOR_VARS, performancePresetOf } from '#settings/presets.ts';
import { DEFAULT_SETTINGS } from './settingsRecord.ts';
import { applyTheme, textColorOnAccent, themePalette } from './themes.ts';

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
  expect(accentOn('light', '#ffffff')).toBe('faint');
  expect(accentOn('dark', '#ffffff')).toBe('clear');
  expect(accentOn('dark', '#000000')).toBe('faint');
  expect(accentOn('light', DEFAULT_SETTINGS.accent)).toBe('clear');
});

test('effects that match no preset count as custom', () => {
  expect(performancePresetOf({ fxBackdrop: 'off', fxGlass: false, fxGlow: false })).toBe('lite');
  expect(performancePresetOf({ fxBackdrop: 'still', fxGlass: false, fxGlow: true })).toBe('custom');
});

/** Returns a colour of a custom theme in an element with these classes. */
function getColorIn(customColors: Record<string, string>, classes: string, name: string): string {
  applyTheme({ ...DEFAULT_SETTINGS, theme: 'custom', customColors });
  document.body.innerHTML = `<div class="${classes}"></div>`;
  const [area = document.body] = document.body.children;
  const { style } = document.documentElement;
  return getComputedStyle(area).getPropertyValue(name) || style.getPropertyValue(name);
}

test('a custom theme starts with the dark colours, and has none of them left when every colour is picked', () => {
  const dark = Object.entries(themePalette('dark'));
  const remaining = (customColors: Record<string, string>) =>
    dark.filter(([name, color]) => getColorIn(customColors, 'sheet', name) === color);
  expect(remaining({})).toEqual(dark);
  expect(remaining(Object.fromEntries(CUSTOM_COLOR_VARS.map(name => [name, '#fafafa'])))).toEqual([]);
});

test('a pale background in a custom theme darkens only the text of its own area', () => {
  const areas = ['rail', 'sheet', 'sheet main', 'float', 'composer'];
  const getDarkened = (ground: string) =>
    areas.filter(area => getColorIn({ [ground]: '#fbf5ee' }, area, '--text') === '#1d0f14');
  expect(getDarkened('--bg-rail')).toEqual(['rail']);
  expect(getDarkened('--bg-sidebar')).toEqual(['sheet']);
  expect(getDarkened('--bg-main')).toEqual(['sheet main']);
  expect(getDarkened('--bg-input')).toEqual(['float', 'composer']);
  // A button in that area doesn't keep its dark background.
  expect(getColorIn({ '--bg-sidebar': '#fbf5ee' }, 'sheet', '--bg-input')).toBe('#fbf5ee');
});
