/** The phone app's plugins, in one file so that they are a single download. */
export { App } from '@capacitor/app';
export { Keyboard, KeyboardResize } from '@capacitor/keyboard';
export { SplashScreen } from '@capacitor/splash-screen';
export { StatusBar, Style } from '@capacitor/status-bar';
