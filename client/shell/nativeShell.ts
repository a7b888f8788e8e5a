import { ignoreFailure } from '#core/async.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { isNative, isNativeAndroid, isNativeIos } from '#core/platform/platform.ts';

/** Offers the phone's back button to the page. Returns true if a view has handled it by cancelling the event. */
function dispatchNativeBack(): boolean {
  return !emitWindowEvent('quorvel:back');
}

/** Prepares the phone app around the page. Does nothing elsewhere. */
export async function setupNativeShell(): Promise<void> {
  if (!isNative) return;
  const platform = isNativeAndroid ? 'android' : isNativeIos ? 'ios' : 'web';
  document.body.classList.add('is-native', `platform-${platform}`);

  // Only phones download the plugins.
  const { App, Keyboard, KeyboardResize, SplashScreen, StatusBar, Style } = await import(
    './nativePlugins.ts'
  );
  const optional = (call: Promise<unknown>) => ignoreFailure(call, 'the app works without it');

  void optional(StatusBar.setStyle({ style: Style.Dark }));
  void optional(StatusBar.setOverlaysWebView({ overlay: true }));
  void optional(Keyboard.setResizeMode({ mode: KeyboardResize.Native }));
  void App.addListener('backButton', ({ canGoBack }) => {
    if (dispatchNativeBack()) return;
    if (canGoBack) history.back();
    else void optional(App.minimizeApp());
  });
  App.addListener('appStateChange', ({ isActive }) => {
    if (isActive) emitWindowEvent('quorvel:native-wake');
  }).catch(error => console.error('[native] Could not register app-state listener', error));
  void optional(SplashScreen.hide());
}
