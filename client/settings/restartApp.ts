import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { reloadApp } from '#core/platform/reloadApp.ts';

/** Restarts the desktop app, or reloads the page in a browser. */
export function restartApp(): void {
  const { app } = getDesktopBridge();
  if (app) app.restart();
  else reloadApp();
}
