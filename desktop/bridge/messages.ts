/*
 * Keeps the messages in two tables, one for requests and one for commands, and derives everything
 * else from them. Each entry pairs runtime checks for the arguments with a type for the answer.
 * `ArgsOf` and `AnswerOf` read these entries at compile time, for the page's functions as well as
 * the program's handlers, while `isValidMessage` runs the same checks on what really arrives.
 * Changing an entry therefore changes the types and the runtime test together. Events to the page
 * are described by types alone and have no runtime checks.
 */
import type {
  MemoryReport,
  NotificationRequest,
  PerformanceInfo,
  ScreenSource,
  UpdateStatus,
} from '#contract/desktop.ts';
import { NAV_TARGET_TYPES, type NavTarget } from '#contract/navTarget.ts';
import type { SpotifyActivity } from '#contract/people/presence.ts';
import {
  anyText,
  type Check,
  count,
  flag,
  Invalid,
  oneOf,
  optional,
  orNull,
  record,
  validOr,
} from '#rules/checks.ts';

/**
 * Every message between the page and the program behind it. The compiler checks that both sides support each of them:
 * `makeBridge.ts` for the page, the handlers in `main/` for the program.
 */

type Checked<Checks extends readonly Check<unknown>[]> = {
  /**
   * For `app:badge`, the checks `[count, picture]` become the arguments `[number, string | null]`.
   */
  [Index in keyof Checks]: Checks[Index] extends Check<infer Value> ? Value : never;
};

type Question<Checks extends readonly Check<unknown>[], Answer> = {
  readonly checks: Checks;
  /** Only carries the type. Never set at runtime. */
  readonly answer?: Answer;
};

/**
 * Split into two calls because TypeScript can't infer some type arguments while others are written
 * out: `args` infers the checks, then `returns` is given the answer type. `const` keeps the checks
 * as a tuple, so their number and order survive in the type.
 */
const args = <const Checks extends readonly Check<unknown>[]>(...checks: Checks) => ({
  returns: <Answer>(): Question<Checks, Answer> => ({ checks }),
});

const optionalText = optional(anyText);

const notificationRequest = record<NotificationRequest>({
  title: optionalText,
  body: optionalText,
  silent: optional(flag),
  isMessage: optional(flag),
  target: orNull(
    record<NavTarget>({
      type: oneOf(...NAV_TARGET_TYPES),
      serverId: optionalText,
      channelId: optionalText,
      conversationId: optionalText,
    }),
  ),
});

/** A PNG data URL, or null. */
const picture = orNull<string>((value, name) => {
  // A check here returns the accepted value or throws `Invalid`, unlike a type guard that returns
  // true or false. `orNull` wraps this function, so null doesn't have to be handled in it.
  const address = anyText(value, name);
  if (!address.startsWith('data:image/png;base64,')) throw new Invalid(`${name} must be a picture.`);
  return address;
});

export type AppAudioStart = {
  readonly started: boolean;
  readonly sampleRate?: number;
  readonly channels?: number;
};

/** Messages from the page that the program answers. */
export const requests = {
  'secure:get': args(anyText).returns<string | null>(),
  'secure:set': args(anyText, anyText).returns<void>(),
  'secure:delete': args(anyText).returns<void>(),
  'win:is-maximized': args().returns<boolean>(),
  'app:version': args().returns<string>(),
  'startup:get': args().returns<boolean>(),
  'startup:set': args(flag).returns<boolean>(),
  'releases:history': args().returns<readonly unknown[]>(),
  'updates:status': args().returns<UpdateStatus | null>(),
  'updates:check': args().returns<UpdateStatus>(),
  'updates:install': args().returns<void>(),
  'app-audio:start': args().returns<AppAudioStart>(),
  'perf:get': args().returns<PerformanceInfo>(),
  'perf:setHardwareAcceleration': args(flag).returns<boolean>(),
  'perf:memory': args().returns<MemoryReport>(),
  'perf:clearCache': args().returns<number>(),
  'activity:current': args().returns<string | null>(),
  'activity:current-spotify': args().returns<SpotifyActivity | null>(),
};

/** Messages from the page that get no answer. */
export const commands = {
  'win:minimize': args().returns<void>(),
  'win:toggle-maximize': args().returns<void>(),
  'win:close': args().returns<void>(),
  'app:restart': args().returns<void>(),
  'app:badge': args(count, picture).returns<void>(),
  'app:tray-badge': args(count, picture).returns<void>(),
  'notify:show': args(notificationRequest).returns<void>(),
  /** Null cancels the choice. */
  'screen:pick': args(orNull(anyText)).returns<void>(),
  'updates:hold': args(flag).returns<void>(),
  'app-audio:stop': args().returns<void>(),
  'perf:setBackgroundThrottling': args(flag).returns<void>(),
  'activity:enable': args(flag).returns<void>(),
  /** In seconds. */
  'activity:interval': args(oneOf(8, 30, 60)).returns<void>(),
};

/** Messages from the program to the page. */
export type PageEvents = {
  'win:maximized': [isMaximized: boolean];
  deeplink: [url: string];
  'notify:activate': [target: NavTarget | null];
  'updates:available': [version: string];
  'updates:downloaded': [version: string];
  'updates:status-changed': [status: UpdateStatus];
  'screen:sources': [sources: readonly ScreenSource[]];
  /** Interleaved samples. */
  'app-audio:data': [samples: Float32Array, sampleRate: number, channels: number];
  'activity:changed': [name: string | null];
  'activity:spotify-changed': [track: SpotifyActivity | null];
};

export type Requests = typeof requests;
export type Commands = typeof commands;
type PageMessages = Requests & Commands;

/**
 * Reads the argument tuple back out of a table entry: `ArgsOf<'secure:set'>` is `[string,
 * string]`, and a message without checks gives `[]`.
 */
export type ArgsOf<Name extends keyof PageMessages> =
  PageMessages[Name] extends Question<infer Checks, unknown> ? Checked<Checks> : never;
export type AnswerOf<Name extends keyof PageMessages> =
  PageMessages[Name] extends Question<readonly Check<unknown>[], infer Answer> ? Answer : never;

/**
 * No key is optional, so a new entry in either table stops the program from compiling until it has
 * a handler. Commands need one too. A handler may answer directly or with a promise.
 */
export type Handlers = {
  readonly [Name in keyof PageMessages]: (...args: ArgsOf<Name>) => AnswerOf<Name> | Promise<AnswerOf<Name>>;
};

export type SendToPage = <Name extends keyof PageEvents>(name: Name, ...data: PageEvents[Name]) => void;

/**
 * A fallback that can't be mistaken for an accepted value. Null or undefined wouldn't do, because
 * some checks accept those, and a symbol is equal only to itself.
 */
const INVALID = Symbol('odd');

/**
 * The spread merges both tables into one, so a name used in both would keep only the entry from
 * `commands`. Names must be unique across the two.
 */
const PAGE_MESSAGES = { ...requests, ...commands };

/** True if the message is known and its arguments have the right types. Anything else never reaches a handler. */
export function isValidMessage(name: string, args: readonly unknown[]): name is keyof PageMessages {
  // Looks at own keys only. A plain lookup or `in` would also find inherited names such as
  // `toString`, which have no `checks`.
  if (!Object.hasOwn(PAGE_MESSAGES, name)) return false;
  // The annotation widens the union of differing tuples to one plain array, so that `every` can
  // treat all messages alike.
  const { checks }: { readonly checks: readonly Check<unknown>[] } =
    PAGE_MESSAGES[name as keyof PageMessages];
  // The length test refuses surplus arguments, which the loop over `checks` would never look at:
  // two arguments for `updates:hold` fail as 2 > 1. Missing ones need no test of their own, since
  // they reach their check as undefined and pass only if it accepts that. With no checks, as for
  // `win:close`, only an empty list passes.
  return (
    args.length <= checks.length &&
    checks.every((check, index) => validOr(check, args[index], INVALID) !== INVALID)
  );
}
