import type { DesktopBridge } from '#contract/desktop.ts';
import type { AnswerOf, ArgsOf, News, Orders, Questions } from './messages.ts';

/** How the page's messages reach the program, and the program's the page. */
type Wire = {
  ask(name: string, args: readonly unknown[]): Promise<unknown>;
  tell(name: string, args: readonly unknown[]): void;
  /** Gives the function that ends it. */
  hear(name: string, callback: (...news: readonly unknown[]) => void): () => void;
};

/** The object `quorvel` that the page finds on its window: its only way to the operating system. */
export function makeBridge(wire: Wire, platform: string) {
  const ask =
    <Name extends keyof Questions>(name: Name) =>
    (...args: ArgsOf<Name>) =>
      wire.ask(name, args) as Promise<AnswerOf<Name>>;
  const tell =
    <Name extends keyof Orders>(name: Name) =>
    (...args: ArgsOf<Name>) =>
      wire.tell(name, args);
  const hear =
    <Name extends keyof News>(name: Name) =>
    (callback: (...news: News[Name]) => void) =>
      wire.hear(name, (...news) => callback(...(news as News[Name])));
  /** Those who hear it stay for as long as the page does. */
  const hearForGood =
    <Name extends keyof News>(name: Name) =>
    (callback: (...news: News[Name]) => void) =>
      void hear(name)(callback);

  const hearAudio = hear('app-audio:data');
  let endAudio: (() => void) | undefined;

  return {
    platform,
    secureStore: { get: ask('secure:get'), set: ask('secure:set'), delete: ask('secure:delete') },
    window: {
      minimize: tell('win:minimize'),
      toggleMaximize: tell('win:toggle-maximize'),
      close: tell('win:close'),
      isMaximized: ask('win:is-maximized'),
      onMaximized: hear('win:maximized'),
      onClosed: hear('win:closed'),
    },
    deepLink: { on: hear('deeplink') },
    app: {
      restart: tell('app:restart'),
      setBadge: (unread: number, image?: string | null) => tell('app:badge')(unread, image ?? null),
      setTrayBadge: (unread: number, image?: string | null) => tell('app:tray-badge')(unread, image ?? null),
      version: ask('app:version'),
    },
    startup: { get: ask('startup:get'), set: ask('startup:set') },
    notifications: { show: tell('notify:show'), onActivate: hear('notify:activate') },
    releases: { history: ask('releases:history') },
    updates: {
      status: ask('updates:status'),
      check: ask('updates:check'),
      install: ask('updates:install'),
      hold: tell('updates:hold'),
      onAvailable: hearForGood('updates:available'),
      onDownloaded: hearForGood('updates:downloaded'),
      onStatus: hear('updates:status-changed'),
    },
    screen: { onSources: hearForGood('screen:sources'), pick: tell('screen:pick') },
    appAudio: {
      start: ask('app-audio:start'),
      stop: tell('app-audio:stop'),
      onData(callback: (...news: News['app-audio:data']) => void) {
        endAudio?.();
        endAudio = hearAudio(callback);
      },
      clear: () => endAudio?.(),
    },
    performance: {
      get: ask('perf:get'),
      setHardwareAcceleration: ask('perf:setHardwareAcceleration'),
      memory: ask('perf:memory'),
      clearCache: ask('perf:clearCache'),
      setBackgroundThrottling: tell('perf:setBackgroundThrottling'),
    },
    activity: {
      enable: tell('activity:enable'),
      setInterval: tell('activity:interval'),
      current: ask('activity:current'),
      onChanged: hear('activity:changed'),
      currentSpotify: ask('activity:current-spotify'),
      onSpotifyChanged: hear('activity:spotify-changed'),
    },
  } satisfies DesktopBridge;
}
