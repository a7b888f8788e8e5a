/** The phone shell's plugins, gathered so that they are one download. */
export { App } from '@capacitor/app';
export { Keyboard, KeyboardResize } from '@capacitor/keyboard';
export { SplashScreen } from '@capacitor/splash-screen';
export { StatusBar, Style } from '@capacitor/status-bar';
