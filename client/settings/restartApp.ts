import { desktopBridge } from '#core/platform/desktopBridge.ts';
import { leaveCodes } from './account/recoveryCodes.ts';

/** Starts the whole application anew, or in a browser its page. */
export const restartApp = (): void =>
  leaveCodes(() => {
    const { app } = desktopBridge();
    if (app) app.restart();
    else location.reload();
  });
