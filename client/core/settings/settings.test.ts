// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { SETTINGS_KEY, useSettings } from './settings.ts';
import { DEFAULT_SETTINGS, loadSettings } from './settingsRecord.ts';

const settings = () => useSettings.getState();
const stored = () => JSON.parse(localStorage.getItem(SETTINGS_KEY) ?? 'null');

// The store lives as long as the module, so every test starts by putting all fields back to their
// defaults.
beforeEach(() => settings().update(DEFAULT_SETTINGS));

// Each row lists only the differences from the defaults. A field of the wrong type falls back as a
// whole, but lists and maps lose only their bad entries: 7 goes and "chess" stays, "loud" goes and
// 2 stays. Missing keybinds are filled in, while an empty one is kept, since it means that the
// user removed the shortcut. The unknown `update` has the name of a store method and must not come
// through.
test.each([
  ['nothing', null, {}],
  ['something unreadable', '{theme', {}],
  ['no record', '[null]', {}],
  [
    'fields of a wrong shape',
    '{"accent":5,"theme":"light","density":"roomy","mutedChannels":"all","hiddenActivities":[7,"chess"],"keybinds":null,"userVolumes":{"tom":"loud","mira":2}}',
    { theme: 'light', hiddenActivities: ['chess'], userVolumes: { mira: 2 } },
  ],
  ['the former default accent', '{"accent":"#6D5CFF"}', { accent: '#ff8552' }],
  ['another accent', '{"accent":"#6D5CFE"}', { accent: '#6D5CFE' }],
  [
    'keybinds from before screen sharing had one',
    '{"keybinds":{"toggleMute":"F5","disconnect":""}}',
    { keybinds: { ...DEFAULT_SETTINGS.keybinds, toggleMute: 'F5', disconnect: '' } },
  ],
  ['a field of another version', '{"update":"later","fontSize":18}', { fontSize: 18 }],
])('loads the settings when the storage contains %s', (_what, text, changed) => {
  expect(loadSettings(text)).toEqual({ ...DEFAULT_SETTINGS, ...changed });
});

test('stores every change as a whole record, in a fixed order', () => {
  settings().setUserVolume('mira:stream', 0.5);
  settings().toggleUserMute('tom');
  settings().setCustomColor('--text', '#ffffff');
  expect(stored()).toEqual({
    ...DEFAULT_SETTINGS,
    userVolumes: { 'mira:stream': 0.5 },
    mutedUsers: ['tom'],
    customColors: { '--text': '#ffffff' },
  });
  // `toEqual` ignores the order of keys, so the order needs its own check.
  expect(Object.keys(stored())).toEqual(Object.keys(DEFAULT_SETTINGS));
  settings().toggleUserMute('tom');
  expect(stored().mutedUsers).toEqual([]);
});

// The newest name is at the front. Of 51 names, "game 1" drops out, which leaves "game 2" last.
// Remembering that one again must neither move it to the front nor push another out.
test('remembers the newest fifty activities, and a known one keeps its position', () => {
  for (let n = 1; n <= 51; n += 1) settings().rememberActivity(`game ${n}`);
  settings().rememberActivity('game 2');
  expect(settings().knownActivities).toHaveLength(50);
  expect(settings().knownActivities[0]).toBe('game 51');
  expect(settings().knownActivities.at(-1)).toBe('game 2');
});

test('a change of the appearance shows immediately, and a reset keeps choices about people and privacy', () => {
  const root = document.documentElement;
  settings().update({ theme: 'light', accent: '#6d5cff', motion: 'reduce', fxGlass: false, fontSize: 15 });
  expect(root.dataset).toMatchObject({ theme: 'light', glass: 'off', motion: 'reduce' });
  expect(root.style.getPropertyValue('--bg-app')).toBe('#efe5db');
  expect(root.style.getPropertyValue('--on-accent')).toBe('#fff');
  expect(document.body.style.getPropertyValue('--font-scale')).toBe('1');

  settings().update({
    theme: 'custom',
    customColors: { '--bg-panel': '#123456' },
    mutedChannels: ['general'],
    hiddenActivities: ['Farm life'],
    mutedUsers: ['tom'],
  });
  // The custom theme has a colour only for the panel. The other variables, such as the app
  // background, still get a value.
  expect(root.style.getPropertyValue('--bg-panel')).toBe('#123456');
  expect(root.style.getPropertyValue('--bg-app')).toBe('#08070f');

  // Theme, accent, effects and custom colours return to their defaults, but the three lists set
  // above survive.
  settings().reset();
  expect(stored()).toEqual({
    ...DEFAULT_SETTINGS,
    mutedChannels: ['general'],
    hiddenActivities: ['Farm life'],
    mutedUsers: ['tom'],
  });
  expect(root.dataset).toMatchObject({ theme: 'dark', glass: 'on' });
  expect(root.dataset.motion).toBeUndefined();
  expect(root.style.getPropertyValue('--bg-panel')).toBe('#161327');
});

// After `resetModules`, the import creates a second store with its own state. It shares the
// storage and the document with the first, much like another window.
test('takes over what another window has changed', async () => {
  vi.resetModules();
  const other = (await import('./settings.ts')).useSettings.getState;
  other().update({ theme: 'amoled' });
  // The second store has already set the theme on the shared document. Overwriting it here shows
  // that the event applies it again.
  document.documentElement.dataset.theme = 'light';
  // Browsers send this event only to the other windows, so the test has to send it itself.
  window.dispatchEvent(new StorageEvent('storage', { key: SETTINGS_KEY }));
  // A change stores the whole record. If this store hadn't taken over the theme first, writing the
  // volume would put the old theme back.
  settings().setUserVolume('tom', 0.2);
  expect(document.documentElement.dataset.theme).toBe('amoled');
  expect(stored()).toEqual({ ...DEFAULT_SETTINGS, theme: 'amoled', userVolumes: { tom: 0.2 } });
});

// The state and the page change even though `setItem` throws, and `isStored` reports the failure.
// The next successful write contains the whole record, so "tom", muted during the failure, is
// stored together with "mira".
test('a change that the browser refuses to store lasts while the page is open', () => {
  const refuse = vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new Error('Full.');
  });
  settings().toggleUserMute('tom');
  settings().update({ theme: 'amoled' });
  expect(document.documentElement.dataset.theme).toBe('amoled');
  expect(settings().isStored).toBe(false);
  refuse.mockRestore();
  settings().toggleUserMute('mira');
  expect(settings()).toMatchObject({ mutedUsers: ['tom', 'mira'], isStored: true });
});
