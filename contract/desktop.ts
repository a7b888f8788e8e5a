import type { NavTarget } from './navTarget.ts';
import type { SpotifyActivity } from './people/presence.ts';

export type NotificationRequest = {
  readonly title?: string;
  readonly body?: string;
  readonly silent?: boolean;
  readonly target?: NavTarget | null;
  /**
   * True if the notification is about a single message. If several arrive within seconds from one conversation, they become
   * one notification with a count.
   */
  readonly isMessage?: boolean;
};

export type ScreenSource = {
  readonly id: string;
  readonly name: string;
  /** A data URL. Empty until the thumbnail is ready. */
  readonly thumbnail: string;
  readonly kind: 'screen' | 'window';
};

/** Status of an app update. Each status replaces the previous one completely. */
export type UpdateStatus = {
  readonly state: 'checking' | 'downloading' | 'up-to-date' | 'downloaded' | 'error';
  readonly version?: string;
  readonly percent?: number;
  readonly message?: string;
};

export type PerformanceInfo = {
  readonly hardwareAcceleration: boolean;
  readonly hardwareAccelerationAtLaunch: boolean;
};

/** Memory in use (working sets), in kilobytes. */
export type MemoryReport = { readonly totalKb: number; readonly byType: Readonly<Record<string, number>> };

/**
 * Functions that the desktop app offers to the page. They are missing in browsers and on phones, so check for each of them.
 * They aren't declared as methods, because TypeScript checks the arguments of methods less strictly.
 */
export type DesktopBridge = {
  /** Such as `win32`. */
  readonly platform?: string;
  readonly secureStore?: {
    readonly get: (key: string) => Promise<string | null>;
    readonly set: (key: string, value: string) => Promise<void>;
    readonly delete: (key: string) => Promise<void>;
  };
  readonly notifications?: {
    readonly show: (request: NotificationRequest) => void;
    /** Calls back when a notification is clicked, with its target. Returns a function that unsubscribes. */
    readonly onActivate?: (callback: (target: NavTarget | null) => void) => () => void;
  };
  /** Detects the game and the Spotify track playing on this computer. While enabled, checks every few seconds. */
  readonly activity?: {
    readonly enable: (enabled: boolean) => void;
    readonly setInterval: (seconds: 8 | 30 | 60) => void;
    readonly current: () => Promise<string | null>;
    readonly onChanged: (callback: (name: string | null) => void) => () => void;
    readonly currentSpotify: () => Promise<SpotifyActivity | null>;
    readonly onSpotifyChanged: (callback: (track: SpotifyActivity | null) => void) => () => void;
  };
  readonly app?: {
    readonly restart: () => void;
    /** `image` is the picture for the taskbar icon, as a data URL. */
    readonly setBadge?: (count: number, image?: string | null) => void;
    /** Changes the tray icon, and shows the count in its tooltip. Without `image`, the icon stays as it is. */
    readonly setTrayBadge?: (count: number, image?: string | null) => void;
    readonly version?: () => Promise<string>;
  };
  /** Controls whether the app starts with the computer. */
  readonly startup?: {
    readonly get: () => Promise<boolean>;
    /** Returns the saved setting. */
    readonly set: (enabled: boolean) => Promise<boolean>;
  };
  readonly releases?: {
    /** Empty if the history can't be read. */
    readonly history: () => Promise<readonly unknown[]>;
  };
  readonly updates?: {
    /** Null before the first check. */
    readonly status: () => Promise<UpdateStatus | null>;
    readonly check: () => Promise<UpdateStatus>;
    /** Quits the app, installs the update, and starts the app again. */
    readonly install: () => Promise<void>;
    /** While held, the app doesn't quit on its own to install an update. */
    readonly hold?: (isHeld: boolean) => void;
    readonly onAvailable: (callback: (version: string) => void) => void;
    readonly onDownloaded: (callback: (version: string) => void) => void;
    readonly onStatus: (callback: (status: UpdateStatus) => void) => () => void;
  };
  readonly performance?: {
    readonly get: () => Promise<PerformanceInfo>;
    /** Takes effect at the next start. Returns the saved setting. */
    readonly setHardwareAcceleration: (enabled: boolean) => Promise<boolean>;
    readonly memory: () => Promise<MemoryReport>;
    /** Returns how many bytes were in the cache. */
    readonly clearCache: () => Promise<number>;
    /** If enabled, the page may be slowed down while it isn't visible. */
    readonly setBackgroundThrottling: (enabled: boolean) => void;
  };
  /** When the page calls `getDisplayMedia`, the app sends it the screens and windows to choose from. */
  readonly screen?: {
    /** The list is sent again when the thumbnails are ready. */
    readonly onSources: (callback: (sources: readonly ScreenSource[]) => void) => void;
    /** Answers the request with the id of a source, or with null to cancel. */
    readonly pick: (sourceId: string | null) => void;
  };
  /** Audio of the window or screen that was picked last. */
  readonly appAudio?: {
    readonly start: () => Promise<{ readonly started: boolean }>;
    readonly stop: () => void;
    /** The callback gets interleaved samples. A new callback replaces the previous one. */
    readonly onData: (
      callback: (samples: Float32Array, sampleRate: number, channels: number) => void,
    ) => void;
    readonly clear: () => void;
  };
  readonly deepLink?: {
    /**
     * Calls back for every `quorvel://` address that the system passes to the app. Returns a function that unsubscribes.
     */
    readonly on: (callback: (url: string) => void) => () => void;
  };
  /** The window has no frame, so the title bar needs these functions. */
  readonly window?: {
    readonly minimize: () => void;
    readonly toggleMaximize: () => void;
    readonly close: () => void;
    readonly isMaximized: () => Promise<boolean>;
    readonly onMaximized: (callback: (maximized: boolean) => void) => () => void;
  };
};
