/*
 * Builds the page's bridge object out of three small factories over a `Wire`, so that nothing here
 * depends on Electron itself. Each factory takes a message name first and returns the function
 * that the page calls; the types for its arguments, answer or event data come from the tables in
 * `messages.ts`. Requests give a promise, commands give nothing back, and subscriptions give a
 * function that ends them. The only state is the current audio subscription, which `onData` and
 * `clear` share.
 */
import type { DesktopBridge } from '#contract/desktop.ts';
import type { AnswerOf, ArgsOf, Commands, PageEvents, Requests } from './messages.ts';

/** IPC between the page and the program. */
type Wire = {
  request(name: string, args: readonly unknown[]): Promise<unknown>;
  send(name: string, args: readonly unknown[]): void;
  /** Returns a function that unsubscribes. */
  subscribe(name: string, callback: (...data: readonly unknown[]) => void): () => void;
};

/**
 * The whole bridge, with all of its parts. They are only optional in `DesktopBridge`, because the page also runs in
 * browsers and in older versions of the program.
 */
type FullBridge = { readonly [Part in keyof DesktopBridge]-?: Required<NonNullable<DesktopBridge[Part]>> };

/** Creates the object `quorvel` on the page's window: the page's only access to the operating system. */
export function makeBridge(wire: Wire, platform: string) {
  // The cast trusts the program to answer with the declared type; the answer isn't checked at
  // runtime on this side.
  const request =
    <Name extends keyof Requests>(name: Name) =>
    (...args: ArgsOf<Name>) =>
      wire.request(name, args) as Promise<AnswerOf<Name>>;
  const send =
    <Name extends keyof Commands>(name: Name) =>
    (...args: ArgsOf<Name>) =>
      wire.send(name, args);
  // Passes on the wire's unsubscribe function, so the caller must keep it to be able to stop
  // listening.
  const subscribe =
    <Name extends keyof PageEvents>(name: Name) =>
    (callback: (...data: PageEvents[Name]) => void) =>
      wire.subscribe(name, (...data) => callback(...(data as PageEvents[Name])));
  /** For callbacks that stay subscribed until the page closes. */
  const subscribeForGood =
    <Name extends keyof PageEvents>(name: Name) =>
    (callback: (...data: PageEvents[Name]) => void) =>
      void subscribe(name)(callback);

  const subscribeAudio = subscribe('app-audio:data');
  // Belongs to the latest `onData` call. Undefined until the first one, which is why both uses
  // need `?.`.
  let unsubscribeAudio: (() => void) | undefined;

  // `satisfies` makes a missing part or method a compile error, yet the function's return type
  // stays the precise inferred one.
  return {
    platform,
    secureStore: { get: request('secure:get'), set: request('secure:set'), delete: request('secure:delete') },
    window: {
      minimize: send('win:minimize'),
      toggleMaximize: send('win:toggle-maximize'),
      close: send('win:close'),
      isMaximized: request('win:is-maximized'),
      onMaximized: subscribe('win:maximized'),
    },
    deepLink: { on: subscribe('deeplink') },
    app: {
      restart: send('app:restart'),
      // The message takes exactly two arguments and its second check is built for text or null, so
      // a missing image becomes null: `setBadge(3)` sends `3, null`.
      setBadge: (unread: number, image?: string | null) => send('app:badge')(unread, image ?? null),
      setTrayBadge: (unread: number, image?: string | null) => send('app:tray-badge')(unread, image ?? null),
      version: request('app:version'),
    },
    startup: { get: request('startup:get'), set: request('startup:set') },
    notifications: { show: send('notify:show'), onActivate: subscribe('notify:activate') },
    releases: { history: request('releases:history') },
    updates: {
      status: request('updates:status'),
      check: request('updates:check'),
      install: request('updates:install'),
      hold: send('updates:hold'),
      onAvailable: subscribeForGood('updates:available'),
      onDownloaded: subscribeForGood('updates:downloaded'),
      onStatus: subscribe('updates:status-changed'),
    },
    screen: { onSources: subscribeForGood('screen:sources'), pick: send('screen:pick') },
    appAudio: {
      start: request('app-audio:start'),
      stop: send('app-audio:stop'),
      onData(callback: (...data: PageEvents['app-audio:data']) => void) {
        // Ends the previous subscription before starting the next. Without this, a second `onData`
        // call would leave both callbacks receiving every block of samples.
        unsubscribeAudio?.();
        unsubscribeAudio = subscribeAudio(callback);
      },
      // Only stops the delivery of samples to the page. Ending the capture is a separate message,
      // sent by `stop`.
      clear: () => unsubscribeAudio?.(),
    },
    performance: {
      get: request('perf:get'),
      setHardwareAcceleration: request('perf:setHardwareAcceleration'),
      memory: request('perf:memory'),
      clearCache: request('perf:clearCache'),
      setBackgroundThrottling: send('perf:setBackgroundThrottling'),
    },
    activity: {
      enable: send('activity:enable'),
      setInterval: send('activity:interval'),
      current: request('activity:current'),
      onChanged: subscribe('activity:changed'),
      currentSpotify: request('activity:current-spotify'),
      onSpotifyChanged: subscribe('activity:spotify-changed'),
    },
  } satisfies FullBridge;
}
