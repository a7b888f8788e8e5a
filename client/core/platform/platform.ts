import { getDesktopBridge } from './desktopBridge.ts';

export type Device = {
  readonly userAgent: string;
  readonly platform: string;
  readonly maxTouchPoints: number;
  /** `android` or `ios` in the phone app, null everywhere else. */
  readonly shell: string | null;
};

export function getPlatformFlags({ userAgent, platform, maxTouchPoints, shell }: Device) {
  // An iPad may present itself as a Mac, but a Mac has no touch screen.
  const isIosDevice = /iPhone|iPad|iPod/i.test(userAgent) || (platform === 'MacIntel' && maxTouchPoints > 1);
  const isNative = shell !== null;
  const isMobileBrowser = isIosDevice || /Android|Mobile/i.test(userAgent);
  return {
    isNative,
    isNativeAndroid: shell === 'android',
    isNativeIos: shell === 'ios',
    isIosDevice,
    isAndroidBrowser: /Android/i.test(userAgent),
    isMobileBrowser,
    isDesktop: !isNative && !isMobileBrowser,
    isPhone: isNative || isMobileBrowser,
  };
}

/** The phone app sets this before any of our code runs. */
type ShellGlobal = { Capacitor?: { isNativePlatform(): boolean; getPlatform(): string } };

function thisDevice(): Device {
  const shell = (globalThis as ShellGlobal).Capacitor;
  const page = globalThis.navigator as Navigator | undefined;
  return {
    userAgent: page?.userAgent ?? '',
    platform: page?.platform ?? '',
    maxTouchPoints: page?.maxTouchPoints ?? 0,
    shell: shell?.isNativePlatform() ? shell.getPlatform() : null,
  };
}

export const {
  isNative,
  isNativeAndroid,
  isNativeIos,
  isIosDevice,
  isAndroidBrowser,
  isMobileBrowser,
  isDesktop,
  isPhone,
} = getPlatformFlags(thisDevice());

/** True if the page runs in one of our own apps, on a computer or phone, and not in a browser. */
export const isOwnApp = (): boolean => isNative || getDesktopBridge().app !== undefined;

/** True if a back button can leave the page, as in every browser. Many mice have one, too. */
export const hasBackButton = (): boolean => !isOwnApp();

/**
 * True if the page is easily closed by accident, as in browsers on phones and tablets. Many
 * tablets pretend to be computers.
 */
export const isEasilyClosed = (): boolean =>
  !isNative && (isMobileBrowser || matchMedia('(pointer: coarse)').matches);

/** How the screen can be shared, or the text that tells the user why it can't. */
type ScreenShareSupport =
  { readonly ok: true; readonly via: 'native' | 'browser' } | { readonly ok: false; readonly reason: string };

/** The order matters: some iPad browsers offer a screen capture that Apple then refuses. */
export function screenShareSupportFor(device: {
  readonly nativeAndroid: boolean;
  readonly nativeIos: boolean;
  readonly ios: boolean;
  readonly android: boolean;
  readonly hasDisplayMedia: boolean;
}): ScreenShareSupport {
  if (device.nativeAndroid) return { ok: true, via: 'native' };
  if (device.nativeIos)
    return { ok: false, reason: 'Screen sharing is not available in the iPhone app yet.' };
  if (device.ios)
    return {
      ok: false,
      reason:
        'iPhone and iPad browsers cannot share the screen: Apple does not offer screen capture to web apps. Share from a computer or the Android app instead.',
    };
  if (device.hasDisplayMedia) return { ok: true, via: 'browser' };
  if (device.android)
    return {
      ok: false,
      reason: 'Android browsers cannot share the screen. Use the Quorvel Android app or a computer instead.',
    };
  return { ok: false, reason: 'This browser cannot share the screen.' };
}

/** Returns how this device can share its screen. Checked again on each call. */
export function screenShareSupport(): ScreenShareSupport {
  const mediaDevices = (globalThis.navigator as Navigator | undefined)?.mediaDevices;
  return screenShareSupportFor({
    nativeAndroid: isNativeAndroid,
    nativeIos: isNativeIos,
    ios: isIosDevice,
    android: isAndroidBrowser,
    hasDisplayMedia: typeof mediaDevices?.getDisplayMedia === 'function',
  });
}

export const canShareScreen = screenShareSupport().ok;
