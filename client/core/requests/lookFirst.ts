import { isRefused, wasAnswered } from './apiError.ts';

export type Attempt<Result> = {
  send(): Promise<Result>;
  /** Looks whether it has worked. Gives what `send` would have given, or undefined. */
  find(): Promise<Result | undefined>;
};

/** Files have nothing to tell them apart in JSON but their size. */
const keyOf = (args: readonly unknown[]) =>
  JSON.stringify(args, (_, value) => (value instanceof Blob ? value.size : value));

/**
 * For what must not be done twice, such as making something. A request whose answer got lost may have worked all the
 * same: whoever tries again, with the same arguments, looks first. `begin` runs before the first try, when what is there
 * can still be told from what that try makes.
 */
export function lookFirst<Args extends readonly unknown[], Result>(
  begin: (...args: Args) => Attempt<Result> | Promise<Attempt<Result>>,
): (...args: Args) => Promise<Result> {
  const unanswered = new Map<string, Attempt<Result>>();
  return async (...args) => {
    const key = keyOf(args);
    const before = unanswered.get(key);
    const found = await before?.find();
    unanswered.delete(key);
    if (found !== undefined) return found;
    const attempt = before ?? (await begin(...args));
    try {
      return await attempt.send();
    } catch (failure) {
      if (!wasAnswered(failure)) unanswered.set(key, attempt);
      throw failure;
    }
  };
}

type Identified = { readonly id: unknown };

/** Tells what has come since from what is in the list now. While that is not known, nothing counts as new. */
export function newSince(known: readonly Identified[] | undefined): (item: Identified) => boolean {
  const ids = known && new Set(known.map(({ id }) => id));
  return ({ id }) => ids?.has(id) === false;
}

type Making<Item, Made> = {
  /** What is there, the new one among it once it is made. */
  list(): Promise<readonly Item[]>;
  isIt(item: Item): boolean;
  send(): Promise<Made>;
};

/** The same for what then stands in a list that no store keeps. Nothing is made on a line on which one cannot even look. */
export const makeOnce = <Args extends readonly unknown[], Item extends Identified, Made>(
  making: (...args: Args) => Making<Item, Made>,
): ((...args: Args) => Promise<Item | Made>) =>
  lookFirst<Args, Item | Made>(async (...args) => {
    const { list, isIt, send } = making(...args);
    // Whoever may not look cannot know.
    const look = () =>
      list().catch(failure => {
        if (isRefused(failure)) return undefined;
        throw failure;
      });
    const isNew = newSince(await look());
    return { send, find: async () => (await look())?.find(item => isNew(item) && isIt(item)) };
  });
