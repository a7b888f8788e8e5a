/*
 * Restarts the desktop app if its bridge offers that, otherwise reloads the page.
 */
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { reloadApp } from '#core/platform/reloadApp.ts';

export function restartApp(): void {
  const { app } = getDesktopBridge();
  if (app) app.restart();
  else reloadApp();
}
