// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';

/**
 * Keeps each listener by event name, so the test can fire the phone's events itself.
 */
const handlers: Record<string, (event: object) => void> = {};
const minimizeApp = vi.fn(async () => undefined);
/**
 * The optional plugin calls reject with this, so the test also proves that setup finishes and adds
 * its listeners without them.
 */
const refused = async () => Promise.reject(new Error('Not on this phone.'));

vi.mock('./nativePlugins.ts', () => ({
  App: {
    minimizeApp,
    addListener: async (event: string, listener: (event: object) => void) => {
      handlers[event] = listener;
    },
  },
  StatusBar: { setStyle: refused, setOverlaysWebView: refused },
  Keyboard: { setResizeMode: refused },
  SplashScreen: { hide: refused },
  KeyboardResize: {},
  Style: {},
}));

test('the phone’s back button goes back in the open view or the history, and minimizes the app if there is nothing to go back to', async () => {
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true, getPlatform: () => 'android' });
  const goBack = vi.spyOn(history, 'back').mockReturnValue(undefined);
  // `nativeShell.ts` reads `isNative` as a plain value, so `Capacitor` is stubbed before this
  // import.
  const { setupNativeShell } = await import('./nativeShell.ts');
  await setupNativeShell();
  expect(document.body.className).toBe('is-native platform-android');

  // Cancelling the event stands for a view that has stepped back itself. Neither the history nor
  // the app may react then, although `canGoBack` is true.
  const closeDialog = (event: Event) => event.preventDefault();
  window.addEventListener('quorvel:back', closeDialog);
  handlers.backButton?.({ canGoBack: true });
  expect([goBack, minimizeApp].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);

  window.removeEventListener('quorvel:back', closeDialog);
  handlers.backButton?.({ canGoBack: true });
  handlers.backButton?.({ canGoBack: false });
  expect([goBack, minimizeApp].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);

  const onWake = vi.fn();
  window.addEventListener('quorvel:native-wake', onWake);
  // Going inactive emits nothing, so these two changes give one wake event.
  handlers.appStateChange?.({ isActive: false });
  handlers.appStateChange?.({ isActive: true });
  expect(onWake).toHaveBeenCalledTimes(1);
});
