/*
 * Runs made-up devices through `getPlatformFlags` and passes the resulting flags on to
 * `screenShareSupportFor`, the same way `screenShareSupport` does for the real device. A row
 * therefore fails if either the flags or the answer drawn from them change.
 */
import { expect, test } from 'vitest';
import { type Device, getPlatformFlags, screenShareSupportFor } from './platform.ts';

/**
 * Ten touch points don't make this a phone: touch counts only together with the platform
 * 'MacIntel', as in the iPad row below.
 */
const desktop: Device = { userAgent: 'Windows NT 10.0', platform: 'Win32', maxTouchPoints: 10, shell: null };
const mac: Device = { userAgent: 'Macintosh', platform: 'MacIntel', maxTouchPoints: 0, shell: null };
/**
 * Keeps 'Win32' and the touch points of `desktop`, because the user agent alone marks Android.
 */
const android: Device = { ...desktop, userAgent: 'Linux; Android 15; Mobile' };
const iphone: Device = { ...desktop, userAgent: 'iPhone; CPU iPhone OS 18_1', platform: 'iPhone' };

const noApp = 'Screen sharing is not available in the iPhone app yet.';
const noIos =
  'iPhone and iPad browsers cannot share the screen: Apple does not offer screen capture to web apps. Share from a computer or the Android app instead.';
const noAndroid =
  'Android browsers cannot share the screen. Use the Quorvel Android app or a computer instead.';

// The columns are a name, the device, whether the browser offers screen capture, the flags that
// must be true, and the way to share or the reason against it. The iPad offers capture and must
// still be refused, which pins the order of the checks.
test.each<[string, Device, boolean, string[], string]>([
  ['a computer', desktop, true, ['isDesktop'], 'browser'],
  ['an old computer', desktop, false, ['isDesktop'], 'This browser cannot share the screen.'],
  ['a Mac', mac, true, ['isDesktop'], 'browser'],
  [
    'an iPad posing as a Mac',
    { ...mac, maxTouchPoints: 5 },
    true,
    ['isIosDevice', 'isMobileBrowser', 'isPhone'],
    noIos,
  ],
  ['an iPhone', iphone, false, ['isIosDevice', 'isMobileBrowser', 'isPhone'], noIos],
  ['an Android browser', android, false, ['isAndroidBrowser', 'isMobileBrowser', 'isPhone'], noAndroid],
  [
    'the Android app',
    { ...android, shell: 'android' },
    false,
    ['isNative', 'isNativeAndroid', 'isAndroidBrowser', 'isMobileBrowser', 'isPhone'],
    'native',
  ],
  [
    'the iPhone app',
    { ...iphone, shell: 'ios' },
    false,
    ['isNative', 'isNativeIos', 'isIosDevice', 'isMobileBrowser', 'isPhone'],
    noApp,
  ],
])('recognises %s and whether it can share its screen', (_, device, hasDisplayMedia, expected, share) => {
  const flags = getPlatformFlags(device);
  // Keeps just the names of the true flags, so a flag that a row leaves out must be false.
  const set = Object.entries(flags).flatMap(([name, value]) => (value ? [name] : []));
  expect(set.sort()).toEqual(expected.sort());

  const support = screenShareSupportFor({
    nativeAndroid: flags.isNativeAndroid,
    nativeIos: flags.isNativeIos,
    ios: flags.isIosDevice,
    android: flags.isAndroidBrowser,
    hasDisplayMedia,
  });
  expect(support.ok ? support.via : support.reason).toBe(share);
});
