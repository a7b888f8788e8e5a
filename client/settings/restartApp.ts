import { desktopBridge } from '#core/platform/desktopBridge.ts';
import { reloadApp } from '#core/platform/reloadApp.ts';

/** Starts the whole application anew, or in a browser its page. */
export function restartApp(): void {
  const { app } = desktopBridge();
  if (app) app.restart();
  else reloadApp();
}
