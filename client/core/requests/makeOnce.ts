import { getFailureKind, isRefused } from './failure.ts';

type Ids = readonly unknown[];

/**
 * Stands for one filled-in form. It creates one thing, however often it is sent. After a success, or when the user changes
 * the text, the form needs a new submission.
 */
export type Submission = { readonly kind: 'submission' };

export const createSubmission = (): Submission => ({ kind: 'submission' });

type Creation<Item, Made> = {
  /**
   * Loads the existing items, to find the new one among them. `before` holds the ids from before the first press, if known.
   */
  list(before: Ids): Promise<readonly Item[]>;
  /** All items that existed before the first press. Loaded if not passed. */
  readonly known?: readonly { readonly id: unknown }[];
  isCreatedItem(item: Item): boolean;
  send(): Promise<Made>;
};

type Press<Result> = () => Promise<Result>;

/**
 * Use this for everything that must not be created twice. A submission creates one thing, however often and from wherever
 * it is sent. Forms with `useEdit` have one, other views create one, and a file can be used as its own submission. For chat
 * messages, use `postOnce`. Presses share a running request and its response. After a lost response, the next press first
 * checks if the thing was created. `args` must contain everything that the request depends on. They are compared as JSON,
 * which drops files: a different file needs a new submission.
 */
export function makeOnce<Args extends readonly unknown[], Item extends { readonly id: unknown }, Made>(
  getCreation: (...args: Args) => Creation<Item, Made> | Promise<Creation<Item, Made>>,
): (written: Submission | Blob, ...args: Args) => Promise<Item | Made> {
  const pressesBySubmission = new WeakMap<Submission | Blob, Map<string, Press<Item | Made>>>();
  return (written, ...args) => {
    const presses = pressesBySubmission.get(written) ?? new Map<string, Press<Item | Made>>();
    pressesBySubmission.set(written, presses);
    // The same submission may be sent with different arguments, for example to several servers.
    const key = JSON.stringify(args);
    const press = presses.get(key) ?? createPress(async () => prepareAttempt(await getCreation(...args)));
    presses.set(key, press);
    return press();
  };
}

type Attempt<Item, Made> = {
  send(): Promise<Made>;
  find(): Promise<Item | undefined>;
};

function createPress<Item, Made>(prepare: () => Promise<Attempt<Item, Made>>): Press<Item | Made> {
  let lostAttempt: Attempt<Item, Made> | null = null;
  let answer: Promise<Item | Made> | null = null;
  async function press(): Promise<Item | Made> {
    const found = await lostAttempt?.find();
    if (found !== undefined) return found;
    const attempt = lostAttempt ?? (await prepare());
    try {
      return await attempt.send();
    } catch (failure) {
      if (getFailureKind(failure) === 'unknown') lostAttempt = attempt;
      throw failure;
    }
  }
  return () => {
    answer ??= press().catch(failure => {
      answer = null;
      throw failure;
    });
    return answer;
  };
}

async function prepareAttempt<Item extends { readonly id: unknown }, Made>(creation: Creation<Item, Made>) {
  const { known, isCreatedItem, send } = creation;
  const getIds = (items?: readonly { readonly id: unknown }[]) => items?.map(({ id }) => id);
  let before = getIds(known);
  // Some users are allowed to add items, but not to read the list. Then the new item can't be found.
  const loadItems = () =>
    creation.list(before ?? []).catch(failure => {
      if (isRefused(failure)) return undefined;
      throw failure;
    });
  before ??= getIds(await loadItems());
  const ids = before && new Set(before);
  return {
    send,
    find: async () => (await loadItems())?.find(item => ids?.has(item.id) === false && isCreatedItem(item)),
  };
}
