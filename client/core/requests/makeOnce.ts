import { getFailureKind, isRefused } from './failure.ts';

type Ids = readonly unknown[];

/**
 * Stands for what a person has written once. Its holder has a new one as soon as they write on, and after a success. It is
 * plain data, so that it can outlast a reload.
 */
export type Submission = {
  /** What was there before each try that may have worked, by what it was to make. */
  readonly doubts: Record<string, Ids | undefined>;
};

export const createSubmission = (): Submission => ({ doubts: {} });

type Making<Item, Made> = {
  /** Loads all there are, to look for the new one among them. `before` are the ids of `known`. */
  list(before: Ids): Promise<readonly Item[]>;
  /** All that were there before the first press. Unless given, they are loaded. */
  readonly known?: readonly { readonly id: unknown }[];
  isIt(item: Item): boolean;
  send(): Promise<Made>;
};

type Press<Result> = () => Promise<Result>;

/**
 * For what must not be made twice: one writing, or one picture, makes one thing, however often and wherever it is sent.
 * Presses share the answer that is on its way, and the one that has come; after a lost answer, the next press first looks
 * whether it was made, also on the next page where the writing was kept. All that `making` depends on has to be in `args`.
 * They are compared as JSON, which drops files: those belong to the writing.
 */
export function makeOnce<Args extends readonly unknown[], Item extends { readonly id: unknown }, Made>(
  making: (...args: Args) => Making<Item, Made> | Promise<Making<Item, Made>>,
): (written: Submission | Blob, ...args: Args) => Promise<Item | Made> {
  const tries = new WeakMap<Submission | Blob, Map<string, Press<Item | Made>>>();
  return (written, ...args) => {
    const ofThis = tries.get(written) ?? new Map<string, Press<Item | Made>>();
    tries.set(written, ofThis);
    // The same text may be sent to several places.
    const key = JSON.stringify(args);
    const doubts = 'doubts' in written ? written.doubts : {};
    const begin = async () => findable(await making(...args), doubts[key]);
    const press = ofThis.get(key) ?? oneTry(begin, { doubts, key });
    ofThis.set(key, press);
    return press();
  };
}

type Attempt<Item, Made> = {
  readonly before: Ids | undefined;
  send(): Promise<Made>;
  find(): Promise<Item | undefined>;
};

function oneTry<Item, Made>(
  begin: () => Promise<Attempt<Item, Made>>,
  { doubts, key }: Submission & { readonly key: string },
): Press<Item | Made> {
  let lost: Attempt<Item, Made> | null = null;
  let answer: Promise<Item | Made> | null = null;
  async function press(): Promise<Item | Made> {
    // An earlier page has tried it.
    if (doubts[key]) lost ??= await begin();
    const found = await lost?.find();
    if (found !== undefined) return found;
    const attempt = lost ?? (await begin());
    doubts[key] = attempt.before;
    try {
      return await attempt.send();
    } catch (failure) {
      if (getFailureKind(failure) === 'unknown') lost = attempt;
      if (!lost) delete doubts[key];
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

async function findable<Item extends { readonly id: unknown }, Made>(
  making: Making<Item, Made>,
  earlier: Ids | undefined,
) {
  const { known, isIt, send } = making;
  const idsOf = (items?: readonly { readonly id: unknown }[]) => items?.map(({ id }) => id);
  let before = earlier ?? idsOf(known);
  // A user who may add but not read the list is refused: then nothing can be found.
  const look = () =>
    making.list(before ?? []).catch(failure => {
      if (isRefused(failure)) return undefined;
      throw failure;
    });
  before ??= idsOf(await look());
  const ids = before && new Set(before);
  return {
    before,
    send,
    find: async () => (await look())?.find(item => ids?.has(item.id) === false && isIt(item)),
  };
}
