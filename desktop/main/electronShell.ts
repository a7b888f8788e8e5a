import { execFile } from 'node:child_process';
import { existsSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { promisify } from 'node:util';
import {
  app,
  BrowserWindow,
  type DesktopCapturerSource,
  desktopCapturer,
  ipcMain,
  Menu,
  Notification,
  nativeImage,
  protocol,
  safeStorage,
  session,
  shell as system,
  Tray,
  type WebContents,
} from 'electron';
import { autoUpdater } from 'electron-updater';
import { commands, isValidMessage, requests } from '../bridge/messages.ts';
import type { AppAudioAddon } from './appAudio.ts';
import { canOpenOutside, refererRule } from './links.ts';
import type { ShellWindow } from './mainWindow.ts';
import { PAGE_ORIGIN, PAGE_SCHEME, pageFile } from './pageFiles.ts';
import type { Shell } from './program.ts';
import type { SystemSource } from './screenSources.ts';
import { feedUpdater } from './updates/feedUpdater.ts';

type ElectronSource = SystemSource & { readonly original: DesktopCapturerSource };

type IpcEvent = Electron.IpcMainEvent | Electron.IpcMainInvokeEvent;

type Settings = {
  readonly server: string;
  readonly webAppOrigin: string;
  readonly downloadOrigin: string;
  /** Address of the client during development. If missing, the installed client is used. */
  readonly devServer: string | undefined;
  /** The folder with `client`, `bridge.cjs` and the icons. */
  readonly files: string;
};

/** Permissions that the page can request. Everything else is refused without asking the user. */
const PERMISSIONS = [
  'media',
  'display-capture',
  'fullscreen',
  'notifications',
  'clipboard-sanitized-write',
  'speaker-selection',
  // For looking around in 3D rooms.
  'pointerLock',
  // The server may run on the local network or on this computer.
  'local-network-access',
  'local-network',
  'loopback-network',
];

const run = promisify(execFile);
/** Stops a program that hangs, so that the next scan doesn't start a second one. */
const RUN_LIMIT_MS = 10_000;
const isWindows = process.platform === 'win32';

/** Everything the program needs from Electron. The rest can be tested without it. */
export function electronShell(settings: Settings): Shell<ElectronSource> {
  // Ends with a slash, so that no address of another site can start with it.
  const start = settings.devServer ? new URL('/', settings.devServer).href : `${PAGE_ORIGIN}/`;
  const icon = join(settings.files, isWindows ? 'icon.ico' : 'icon.png');
  const isOurs = (url: string) => url.startsWith(start);
  /** True for the page itself, with any query or hash. The page may reload itself, but not navigate elsewhere. */
  const isStart = (url: string) => url.replace(/[?#].*/s, '') === start;
  const picture = (address: string) => nativeImage.createFromDataURL(address);
  const trayPicture = (image: Electron.NativeImage) =>
    image.isEmpty() ? image : image.resize({ height: process.platform === 'darwin' ? 18 : 32 });

  // Must run before Electron is ready, or the page can't store anything or reach the server.
  protocol.registerSchemesAsPrivileged([
    {
      scheme: PAGE_SCHEME,
      privileges: {
        standard: true,
        secure: true,
        supportFetchAPI: true,
        corsEnabled: true,
        stream: true,
        codeCache: true,
      },
    },
  ]);
  app.commandLine.appendSwitch('autoplay-policy', 'no-user-gesture-required');

  /** Keeps notifications until they are closed. Once garbage-collected, they no longer report clicks. */
  const notices = new Set<Notification>();

  /** True if the message comes from our own page, not from a frame of another site or from a page that replaced ours. */
  const isFromOurPage = (event: IpcEvent) =>
    event.senderFrame !== null &&
    event.senderFrame === event.sender.mainFrame &&
    isOurs(event.senderFrame.url);

  function guard(contents: WebContents): void {
    contents.setWindowOpenHandler(({ url }) => {
      if (canOpenOutside(url)) void system.openExternal(url);
      return { action: 'deny' };
    });
    contents.on('will-navigate', event => {
      if (!isStart(event.url) && !(settings.devServer && isOurs(event.url))) event.preventDefault();
    });
    contents.on('will-attach-webview', event => event.preventDefault());
  }

  function prepareSession(): void {
    const page = session.defaultSession;
    page.setPermissionRequestHandler((_contents, permission, answer, { requestingUrl }) =>
      // Embedded videos of other sites may use the full screen.
      answer(PERMISSIONS.includes(permission) && (permission === 'fullscreen' || isOurs(requestingUrl))),
    );
    page.setPermissionCheckHandler(
      (_contents, permission, origin) => PERMISSIONS.includes(permission) && isOurs(`${origin}/`),
    );
    protocol.handle(PAGE_SCHEME, ({ url }) => pageFile(join(settings.files, 'client'), settings.server, url));
    const { urls, rewrite } = refererRule(settings.webAppOrigin);
    page.webRequest.onBeforeSendHeaders({ urls: [...urls] }, ({ requestHeaders }, answer) =>
      answer({ requestHeaders: rewrite(requestHeaders) }),
    );
  }

  return {
    platform: process.platform,
    version: app.getVersion(),
    isInstalled: app.isPackaged,
    userData: app.getPath('userData'),
    processId: process.pid,
    downloadOrigin: settings.downloadOrigin,

    disableHardwareAcceleration: () => app.disableHardwareAcceleration(),
    isOnlyInstance: () => app.requestSingleInstanceLock(),
    registerDeepLinks() {
      // In development, the program is Electron with the script as its argument.
      const [, script] = process.argv;
      if (app.isPackaged || !script) app.setAsDefaultProtocolClient('quorvel');
      else app.setAsDefaultProtocolClient('quorvel', process.execPath, [script]);
    },
    subscribe(events) {
      app.on('second-instance', (_event, args) => events.secondInstance(args));
      app.on('open-url', (event, url) => {
        event.preventDefault();
        events.openUrl(url);
      });
      app.on('activate', events.activate);
      app.on('before-quit', events.beforeQuit);
      app.on('window-all-closed', events.allWindowsClosed);
    },
    answer(handlers) {
      /** Returns the handler for a valid message from our own page. */
      const findHandler = (name: string, event: IpcEvent, args: readonly unknown[]) =>
        isFromOurPage(event) && isValidMessage(name, args)
          ? (handlers[name] as (...args: readonly unknown[]) => unknown)
          : undefined;
      for (const name of Object.keys(requests)) {
        ipcMain.handle(name, (event, ...args) => {
          const handler = findHandler(name, event, args);
          if (!handler) throw new Error('The message is invalid, or not from the main page.');
          return handler(...args);
        });
      }
      for (const name of Object.keys(commands)) {
        ipcMain.on(name, (event, ...args) => void findHandler(name, event, args)?.(...args));
      }
    },
    async whenReady() {
      await app.whenReady();
      Menu.setApplicationMenu(Menu.buildFromTemplate(MENU));
      if (isWindows && app.isPackaged) app.setAppUserModelId('com.quorvel.app');
      prepareSession();
    },

    openWindow(events, requestScreen) {
      const window = new BrowserWindow({
        width: 1280,
        height: 800,
        minWidth: 940,
        minHeight: 560,
        center: true,
        frame: false,
        backgroundColor: '#1a1b1e',
        autoHideMenuBar: true,
        icon,
        webPreferences: {
          preload: join(settings.files, 'bridge.cjs'),
          contextIsolation: true,
          sandbox: true,
          nodeIntegration: false,
          webSecurity: true,
          autoplayPolicy: 'no-user-gesture-required',
          backgroundThrottling: false,
        },
      });
      const { webContents } = window;
      guard(webContents);
      if (process.platform !== 'darwin') {
        const showIcon = () => {
          try {
            window.setIcon(icon);
          } catch (error) {
            console.error('Could not show the icon', error);
          }
        };
        // Some taskbars ignore the icon until the window is ready.
        showIcon();
        window.once('ready-to-show', showIcon);
      }
      webContents.on('did-navigate', events.pageChanged);
      webContents.on('render-process-gone', (_event, { reason }) => {
        if (reason !== 'clean-exit') events.pageCrashed();
      });
      window.on('focus', events.focus);
      window.on('maximize', () => events.maximized(true));
      window.on('unmaximize', () => events.maximized(false));
      window.on('close', event => {
        if (events.staysOnClose()) event.preventDefault();
      });
      webContents.session.setDisplayMediaRequestHandler(
        async (request, answer) => {
          const source = request.frame === webContents.mainFrame ? await requestScreen() : null;
          try {
            // Null means that nothing was chosen. Electron accepts it, but its types don't allow it.
            answer(source ? { video: source.original } : (null as unknown as Electron.Streams));
          } catch {
            // The page that requested the screen has been closed.
          }
        },
        { useSystemPicker: false },
      );
      void window.loadURL(start);

      return {
        show: () => window.show(),
        hide: () => window.hide(),
        focus: () => window.focus(),
        minimize: () => window.minimize(),
        maximize: () => window.maximize(),
        restore: () => window.restore(),
        unmaximize: () => window.unmaximize(),
        isMinimized: () => window.isMinimized(),
        isMaximized: () => window.isMaximized(),
        isFocused: () => window.isFocused(),
        reload: () => webContents.reload(),
        flashFrame: flashes => window.flashFrame(flashes),
        setOverlayIcon(address, description) {
          // Only Windows has overlay icons.
          if (isWindows) window.setOverlayIcon(address ? picture(address) : null, description);
        },
        setBackgroundThrottling: isSlowed => webContents.setBackgroundThrottling(isSlowed),
        send: (name, ...data) => webContents.send(name, ...data),
      } satisfies ShellWindow;
    },
    openTray(events) {
      const tray = new Tray(trayPicture(nativeImage.createFromPath(join(settings.files, 'icon.png'))));
      tray.setToolTip('Quorvel');
      tray.on('click', events.open);
      tray.setContextMenu(
        Menu.buildFromTemplate([
          { label: 'Open Quorvel', click: events.open },
          { type: 'separator' },
          { label: 'Quit', click: events.quit },
        ]),
      );
      return {
        setImage: address => tray.setImage(trayPicture(picture(address))),
        setTooltip: text => tray.setToolTip(text),
      };
    },
    quit: () => app.quit(),
    relaunch() {
      // An AppImage runs from a temporary folder that is deleted when it quits. Restart the AppImage file itself.
      const { APPIMAGE: execPath } = process.env;
      app.relaunch(execPath ? { execPath, args: process.argv.slice(1) } : undefined);
    },

    async listSources(thumbnailSize) {
      const sources = await desktopCapturer.getSources({ types: ['screen', 'window'], thumbnailSize });
      return sources.map(original => ({
        id: original.id,
        name: original.name,
        thumbnail: original.thumbnail.isEmpty() ? '' : original.thumbnail.toDataURL(),
        original,
      }));
    },
    notices: {
      isSupported: () => Notification.isSupported(),
      show({ title, body, silent, onClick }) {
        const notice = new Notification({ title, body, silent });
        notice.on('click', onClick);
        notice.on('close', () => notices.delete(notice));
        notices.add(notice);
        notice.show();
        return notice;
      },
    },
    encryption: {
      // On Linux, "basic_text" encrypts with a password that is the same everywhere.
      isAvailable: () =>
        safeStorage.isEncryptionAvailable() &&
        (process.platform !== 'linux' || safeStorage.getSelectedStorageBackend() !== 'basic_text'),
      encrypt: text => safeStorage.encryptString(text),
      decrypt: data => safeStorage.decryptString(data),
    },
    setOpensAtLogin: openAtLogin => app.setLoginItemSettings({ openAtLogin }),
    autoUpdater: feedUpdater(autoUpdater),
    appAudioAddon: loadAppAudio(settings.files),
    async run(command, args, maxBuffer) {
      const { stdout } = await run(command, args, { maxBuffer, windowsHide: true, timeout: RUN_LIMIT_MS });
      return stdout;
    },
    processMemory: () =>
      app.getAppMetrics().map(({ type, memory }) => ({ type, kilobytes: memory.workingSetSize })),
    async clearCache() {
      const held = await session.defaultSession.getCacheSize();
      await session.defaultSession.clearCache();
      return held;
    },
  };
}

/**
 * The shortcuts of these items work even though the menu is hidden. Electron's own menu would reload the page in the middle
 * of a talk, and link to other sites.
 */
const MENU: Electron.MenuItemConstructorOptions[] = [
  ...(process.platform === 'darwin' ? [{ role: 'appMenu' as const }, { role: 'fileMenu' as const }] : []),
  { role: 'editMenu' },
  {
    label: 'View',
    submenu: [{ role: 'resetZoom' }, { role: 'zoomIn' }, { role: 'zoomOut' }, { role: 'togglefullscreen' }],
  },
  { role: 'windowMenu' },
];

/** Returns a function that loads the module on first use, from the installed program or from the build folder. */
function loadAppAudio(files: string): () => AppAudioAddon | null {
  let addon: AppAudioAddon | null | undefined;
  const find = () => {
    if (!isWindows) return null;
    const places = [join(process.resourcesPath, 'app_audio.node'), join(files, 'app_audio.node')];
    for (const place of places.filter(existsSync)) {
      try {
        return createRequire(place)(place) as AppAudioAddon;
      } catch (error) {
        console.error(`Could not load ${place}`, error);
      }
    }
    return null;
  };
  return () => {
    if (addon === undefined) addon = find();
    return addon;
  };
}
