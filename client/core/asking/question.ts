import { askedAgain } from '../async.ts';
import { failureText } from '../requests/failure.ts';

export type Source<Data> = {
  load(): Promise<Data>;
  /** The words for a failure. Unless given, the failure's own. */
  explain?(failure: unknown): string;
  /** Calls back when it may be another one on the server, as far as that is told live. Gives the function that ends it. */
  follow?(onChange: () => void): () => void;
  /** What changed, among the objects already known. */
  keep?(known: Data, loaded: Data): Data;
};

export type Shown<Data> = {
  /** Undefined until it is there. What was loaded before stays when a later load fails. */
  readonly data: Data | undefined;
  /** Why the newest load failed. */
  readonly error: string;
};

/** Nothing is there to show, and nothing is about to come. */
export const isMissing = ({ data, error }: Shown<unknown>): boolean => data === undefined && error !== '';

/** Something that is asked of the server again and again. `show` is told what becomes of what is shown. */
export function question<Data>(
  { load, explain = failureText, keep }: Source<Data>,
  show: (next: (shown: Shown<Data>) => Shown<Data>) => void,
) {
  const answers = askedAgain(load);
  let loads = 0;
  const take = (before: Data | undefined, data: Data) =>
    keep && before !== undefined ? keep(before, data) : data;

  /** Ends once what is shown is as new as the call. Never fails. */
  async function reload(): Promise<void> {
    loads += 1;
    try {
      const data = await answers.load();
      // An answer may come after a later question has failed: it is shown, and so is that it may be old.
      const isOld = answers.isOld();
      if (data !== undefined)
        show(shown => ({ data: take(shown.data, data), error: isOld ? shown.error : '' }));
    } catch (failure) {
      if (answers.isOld()) show(({ data }) => ({ data, error: explain(failure) }));
    } finally {
      loads -= 1;
    }
  }
  return {
    reload,
    /** The newest answer never came. */
    isOld: answers.isOld,
    /** Takes over what an action has answered. */
    replace(data: Data): void {
      const isUnsure = loads > 0 || answers.isOld();
      answers.outdate();
      show(shown => ({ data: take(shown.data, data), error: '' }));
      // What is being loaded may not know of the action, but of what others have done since.
      if (isUnsure) void reload();
    },
    /** What is on its way answers a question that nobody asks any more. */
    forget(): void {
      answers.outdate();
      show(() => ({ data: undefined, error: '' }));
    },
  };
}
