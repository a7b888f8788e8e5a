import type { NavTarget } from './navTarget.ts';
import type { SpotifyActivity } from './people/presence.ts';

/** What the desktop application shows as a notification of the operating system. */
export type NotificationRequest = {
  readonly title?: string;
  readonly body?: string;
  readonly silent?: boolean;
  readonly target?: NavTarget | null;
  /** It tells of one message. Those of a conversation that follow each other become one notification that counts them. */
  readonly isMessage?: boolean;
};

/** A screen or window to share. */
export type ScreenSource = {
  readonly id: string;
  readonly name: string;
  /** A picture's data address, empty until there is one. */
  readonly thumbnail: string;
  readonly kind: 'screen' | 'window';
};

/** How an update of the application stands. Each status replaces the last one whole. */
export type UpdateStatus = {
  readonly state: 'checking' | 'downloading' | 'up-to-date' | 'downloaded' | 'error';
  readonly version?: string;
  readonly percent?: number;
  readonly message?: string;
};

export type PerformanceInfo = {
  readonly hardwareAcceleration: boolean;
  /** What this run began with. */
  readonly hardwareAccelerationAtLaunch: boolean;
};

/** Working sets, in kilobytes. */
export type MemoryReport = { readonly totalKb: number; readonly byType: Readonly<Record<string, number>> };

/** What the desktop application offers the page. In browsers and on phones it is absent, so ask for each member. */
export type DesktopBridge = {
  /** Such as `win32`. */
  readonly platform?: string;
  readonly secureStore?: {
    get(key: string): Promise<string | null>;
    set(key: string, value: string): Promise<void>;
    delete(key: string): Promise<void>;
  };
  readonly notifications?: {
    show(request: NotificationRequest): void;
    /** Hears every click on a notification, with the target that it was shown with. Gives the way to stop. */
    onActivate?(callback: (target: NavTarget | null) => void): () => void;
  };
  /** What runs on this computer, looked at every few seconds while enabled. */
  readonly activity?: {
    enable(enabled: boolean): void;
    setInterval(seconds: 8 | 30 | 60): void;
    current(): Promise<string | null>;
    onChanged(callback: (name: string | null) => void): () => void;
    currentSpotify(): Promise<SpotifyActivity | null>;
    onSpotifyChanged(callback: (track: SpotifyActivity | null) => void): () => void;
  };
  readonly app?: {
    /** Ends the application and starts it again. */
    restart(): void;
    /** The picture for the taskbar icon, as a data address. */
    setBadge?(count: number, image?: string | null): void;
    /** The tray icon; without a picture it stays as it is. */
    setTrayBadge?(count: number, image?: string | null): void;
    version?(): Promise<string>;
  };
  /** Whether the application starts with the computer. */
  readonly startup?: {
    get(): Promise<boolean>;
    /** Gives what is stored now. */
    set(enabled: boolean): Promise<boolean>;
  };
  readonly releases?: {
    /** Empty when it cannot be read. */
    history(): Promise<readonly unknown[]>;
  };
  readonly updates?: {
    /** Null before the first check. */
    status(): Promise<UpdateStatus | null>;
    /** Gives how it stands after the check. */
    check(): Promise<UpdateStatus>;
    /** Ends the application, installs, and starts it again. */
    install(): Promise<void>;
    /** While it is held, the application does not end by itself to install one. */
    hold?(isHeld: boolean): void;
    onAvailable(callback: (version: string) => void): void;
    onDownloaded(callback: (version: string) => void): void;
    onStatus(callback: (status: UpdateStatus) => void): () => void;
  };
  readonly performance?: {
    get(): Promise<PerformanceInfo>;
    /** From the next start on. Gives what is stored now. */
    setHardwareAcceleration(enabled: boolean): Promise<boolean>;
    memory(): Promise<MemoryReport>;
    /** Gives how many bytes the cache held. */
    clearCache(): Promise<number>;
    /** Whether the page may be slowed down while nobody sees it. */
    setBackgroundThrottling(enabled: boolean): void;
  };
  /** The page asks the browser for a screen; the application asks the user which, by way of the page. */
  readonly screen?: {
    /** Each question has a number of its own, and its list may come more than once. */
    onSources(callback: (sources: readonly ScreenSource[], question: number) => void): void;
    /** Answers that question with the id of a source, or with null to cancel. */
    pick(sourceId: string | null, question: number): void;
  };
  /** The sound of the window or screen that was picked last. */
  readonly appAudio?: {
    start(): Promise<{ readonly started: boolean }>;
    stop(): void;
    /** Interleaved samples. Only the last callback hears them. */
    onData(callback: (samples: Float32Array, sampleRate: number, channels: number) => void): void;
    /** Removes that callback. */
    clear(): void;
  };
  readonly deepLink?: {
    /** Hears every `quorvel://` address that the system hands to the application. Gives the way to stop. */
    on(callback: (url: string) => void): () => void;
  };
  /** The window has no frame: the title bar offers what a frame would. */
  readonly window?: {
    minimize(): void;
    toggleMaximize(): void;
    close(): void;
    isMaximized(): Promise<boolean>;
    onMaximized(callback: (maximized: boolean) => void): () => void;
    /** Hears that the window was closed: it is hidden, and the page goes on. Gives the way to stop. */
    onClosed?(callback: () => void): () => void;
  };
};
