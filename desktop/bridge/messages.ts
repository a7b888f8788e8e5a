import type {
  MemoryReport,
  NotificationRequest,
  PerformanceInfo,
  ScreenSource,
  UpdateStatus,
} from '#contract/desktop.ts';
import type { NavTarget } from '#contract/navTarget.ts';
import type { SpotifyActivity } from '#contract/people/presence.ts';
import {
  type Check,
  count,
  flag,
  Invalid,
  oneOf,
  optional,
  orNull,
  record,
  text,
  validOr,
} from '#rules/checks.ts';

/**
 * Everything that the page and the program behind it say to each other. A line here, and the compiler asks both sides
 * for it: the page's half is made in `makeBridge.ts`, the program's handlers in `main/`.
 */

type Checked<Checks extends readonly Check<unknown>[]> = {
  [Index in keyof Checks]: Checks[Index] extends Check<infer Value> ? Value : never;
};

type Question<Checks extends readonly Check<unknown>[], Answer> = {
  readonly checks: Checks;
  /** Exists for the compiler only. */
  readonly answer?: Answer;
};

const asks = <const Checks extends readonly Check<unknown>[]>(...checks: Checks) => ({
  answers: <Answer>(): Question<Checks, Answer> => ({ checks }),
});

/** Of any length: it comes from our own page. */
const anyText = text(Number.POSITIVE_INFINITY);
const optionalText = optional(anyText);

const notificationRequest = record<NotificationRequest>({
  title: optionalText,
  body: optionalText,
  silent: optional(flag),
  isMessage: optional(flag),
  target: orNull(
    record<NavTarget>({
      type: oneOf('channel', 'voice', 'dm', 'call', 'friend-request'),
      serverId: optionalText,
      channelId: optionalText,
      conversationId: optionalText,
    }),
  ),
});

/** A picture that the page has drawn. */
const picture = orNull<string>((value, name) => {
  const address = anyText(value, name);
  if (!address.startsWith('data:image/png;base64,')) throw new Invalid(`${name} must be a picture.`);
  return address;
});

export type AppAudioStart = {
  readonly started: boolean;
  readonly sampleRate?: number;
  readonly channels?: number;
};

/** The page asks, and the program answers. */
export const questions = {
  'secure:get': asks(anyText).answers<string | null>(),
  'secure:set': asks(anyText, anyText).answers<void>(),
  'secure:delete': asks(anyText).answers<void>(),
  'win:is-maximized': asks().answers<boolean>(),
  'app:version': asks().answers<string>(),
  'startup:get': asks().answers<boolean>(),
  'startup:set': asks(flag).answers<boolean>(),
  'releases:history': asks().answers<readonly unknown[]>(),
  'updates:status': asks().answers<UpdateStatus | null>(),
  'updates:check': asks().answers<UpdateStatus>(),
  'updates:install': asks().answers<void>(),
  'app-audio:start': asks().answers<AppAudioStart>(),
  'perf:get': asks().answers<PerformanceInfo>(),
  'perf:setHardwareAcceleration': asks(flag).answers<boolean>(),
  'perf:memory': asks().answers<MemoryReport>(),
  'perf:clearCache': asks().answers<number>(),
  'activity:current': asks().answers<string | null>(),
  'activity:current-spotify': asks().answers<SpotifyActivity | null>(),
};

/** The page tells, and nobody answers. */
export const orders = {
  'win:minimize': asks().answers<void>(),
  'win:toggle-maximize': asks().answers<void>(),
  'win:close': asks().answers<void>(),
  'app:restart': asks().answers<void>(),
  'app:badge': asks(count, picture).answers<void>(),
  'app:tray-badge': asks(count, picture).answers<void>(),
  'notify:show': asks(notificationRequest).answers<void>(),
  /** Null cancels. */
  'screen:pick': asks(orNull(anyText), count).answers<void>(),
  'updates:hold': asks(flag).answers<void>(),
  'app-audio:stop': asks().answers<void>(),
  'perf:setBackgroundThrottling': asks(flag).answers<void>(),
  'activity:enable': asks(flag).answers<void>(),
  /** Seconds. */
  'activity:interval': asks(oneOf(8, 30, 60)).answers<void>(),
};

/** The program tells the page. */
export type News = {
  'win:maximized': [isMaximized: boolean];
  'win:closed': [];
  deeplink: [url: string];
  'notify:activate': [target: NavTarget | null];
  'updates:available': [version: string];
  'updates:downloaded': [version: string];
  'updates:status-changed': [status: UpdateStatus];
  'screen:sources': [sources: readonly ScreenSource[], question: number];
  /** Interleaved samples. */
  'app-audio:data': [samples: Float32Array, sampleRate: number, channels: number];
  'activity:changed': [name: string | null];
  'activity:spotify-changed': [track: SpotifyActivity | null];
};

export type Questions = typeof questions;
export type Orders = typeof orders;
type Said = Questions & Orders;

export type ArgsOf<Name extends keyof Said> =
  Said[Name] extends Question<infer Checks, unknown> ? Checked<Checks> : never;
export type AnswerOf<Name extends keyof Said> =
  Said[Name] extends Question<readonly Check<unknown>[], infer Answer> ? Answer : never;

/** What the program does for each of them. */
export type Handlers = {
  readonly [Name in keyof Said]: (...args: ArgsOf<Name>) => AnswerOf<Name> | Promise<AnswerOf<Name>>;
};

export type TellPage = <Name extends keyof News>(name: Name, ...news: News[Name]) => void;

const ODD = Symbol('odd');

const said = { ...questions, ...orders };

/** Whether a page may say this. Whatever is not in the tables, or not of their types, never reaches a handler. */
export function isWellSaid(name: string, args: readonly unknown[]): name is keyof Said {
  if (!Object.hasOwn(said, name)) return false;
  const { checks }: { readonly checks: readonly Check<unknown>[] } = said[name as keyof Said];
  return (
    args.length <= checks.length && checks.every((check, index) => validOr(check, args[index], ODD) !== ODD)
  );
}
