import { fateOf, isRefused } from './failure.ts';

const WRITING = Symbol('writing');

/** Stands for what a person has written once. Its holder has a new one as soon as they write on, and after a success. */
export type Writing = { readonly [WRITING]: true };

export const newWriting = (): Writing => ({ [WRITING]: true });

type Making<Item, Made> = {
  /** Loads all there are, to look for the new one among them. */
  list(): Promise<readonly Item[]>;
  /** All that were there before the first press. Unless given, they are loaded. */
  readonly known?: readonly Item[];
  isIt(item: Item): boolean;
  send(): Promise<Made>;
};

type Press<Result> = () => Promise<Result>;

/**
 * For what must not be made twice: one writing, or one picture, makes one thing, however often and wherever it is sent.
 * Presses share the answer that is on its way, and the one that has come; after a lost answer, the next press first looks
 * whether it was made. All that `making` depends on has to be in `args`. They are compared as JSON, which drops files:
 * those belong to the writing.
 */
export function makeOnce<Args extends readonly unknown[], Item extends { readonly id: unknown }, Made>(
  making: (...args: Args) => Making<Item, Made> | Promise<Making<Item, Made>>,
): (written: Writing | Blob, ...args: Args) => Promise<Item | Made> {
  const tries = new WeakMap<Writing | Blob, Map<string, Press<Item | Made>>>();
  return (written, ...args) => {
    const ofThis = tries.get(written) ?? new Map<string, Press<Item | Made>>();
    tries.set(written, ofThis);
    // The same text may be sent to several places.
    const key = JSON.stringify(args);
    const press = ofThis.get(key) ?? oneTry(async () => findable(await making(...args)));
    ofThis.set(key, press);
    return press();
  };
}

type Attempt<Item, Made> = { send(): Promise<Made>; find(): Promise<Item | undefined> };

function oneTry<Item, Made>(begin: () => Promise<Attempt<Item, Made>>): Press<Item | Made> {
  let lost: Attempt<Item, Made> | null = null;
  let answer: Promise<Item | Made> | null = null;
  async function press(): Promise<Item | Made> {
    const found = await lost?.find();
    if (found !== undefined) return found;
    const attempt = lost ?? (await begin());
    try {
      return await attempt.send();
    } catch (failure) {
      if (fateOf(failure) === 'unknown') lost = attempt;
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

async function findable<Item extends { readonly id: unknown }, Made>(making: Making<Item, Made>) {
  const { known, isIt, send } = making;
  // A user who may add but not read the list is refused: then nothing can be found.
  const look = () =>
    making.list().catch(failure => {
      if (isRefused(failure)) return undefined;
      throw failure;
    });
  const before = (known ?? (await look()))?.map(({ id }) => id);
  const ids = before && new Set(before);
  return { send, find: async () => (await look())?.find(item => ids?.has(item.id) === false && isIt(item)) };
}
