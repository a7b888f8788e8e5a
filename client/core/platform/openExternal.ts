import { isNative } from './platform.ts';

/** Opens a page outside the app. The desktop app passes such pages to the system's browser. */
export function openExternal(url: string): void {
  const openWindow = () => void window.open(url, '_blank', 'noopener');
  if (!isNative) openWindow();
  else import('@capacitor/browser').then(({ Browser }) => Browser.open({ url })).catch(openWindow);
}
