import { desktopBridge } from '#core/platform/desktopBridge.ts';

/** Starts the whole application anew, or in a browser its page. */
export function restartApp(): void {
  const { app } = desktopBridge();
  if (app) app.restart();
  else location.reload();
}
