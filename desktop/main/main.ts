/*
 * Starts the desktop program on the real Electron shell. The development server is read from the
 * environment only while the program isn't packaged.
 */
import { app } from 'electron';
import { API_BASE, DOWNLOAD_ORIGIN, WEB_APP_ORIGIN } from '#core/platform/origins.ts';
import { electronShell } from './electronShell.ts';
import { startProgram } from './program.ts';

startProgram(
  electronShell({
    server: API_BASE,
    webAppOrigin: WEB_APP_ORIGIN,
    downloadOrigin: DOWNLOAD_ORIGIN,
    devServer: app.isPackaged ? undefined : process.env.QUORVEL_DEV_SERVER,
    files: app.getAppPath(),
  }),
);
