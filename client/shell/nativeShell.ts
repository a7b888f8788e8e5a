import { ignoreFailure } from '#core/async.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { isNative, isNativeAndroid, isNativeIos } from '#core/platform/platform.ts';

/** Sets up the phone app that contains this page. Does nothing in a browser or the desktop app. */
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
    // A view that has stepped back itself cancels the event.
    if (!emitWindowEvent('quorvel:back')) return;
    if (canGoBack) history.back();
    else void optional(App.minimizeApp());
  });
  App.addListener('appStateChange', ({ isActive }) => {
    if (isActive) emitWindowEvent('quorvel:native-wake');
  }).catch(error => console.error('[native] Could not register app-state listener', error));
  void optional(SplashScreen.hide());
}
