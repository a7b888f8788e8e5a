import { getFailureText } from '../requests/failure.ts';

export type LoadOptions<Data> = {
  load(): Promise<Data>;
  /** The words for a failure. Unless given, the failure's own. */
  getErrorText?(failure: unknown): string;
  /** Calls back when the data may have changed on the server, as far as events tell that. Gives the function that ends it. */
  follow?(onChange: () => void): () => void;
  /** Merges new data into the known, so that what did not change stays the same object. */
  keep?(known: Data, loaded: Data): Data;
};

export type LoadState<Data> = {
  /** Undefined until it is there. What was loaded before stays when a later load fails. */
  readonly data: Data | undefined;
  /** Why the newest load failed. */
  readonly error: string;
};

/** Nothing is there to show, and loading has failed. */
export const isUnavailable = ({ data, error }: LoadState<unknown>): boolean =>
  data === undefined && error !== '';

/**
 * Something that is asked of the server again whenever it may have changed. `render` is told what becomes of what is shown.
 * An answer is dropped once one that was asked for later has come; a later request that fails makes no answer worthless.
 */
export function createLoader<Data>(
  { load, getErrorText = getFailureText, keep }: LoadOptions<Data>,
  show: (next: (shown: LoadState<Data>) => LoadState<Data>) => void,
) {
  // Requests have numbers: the newest one, the one whose answer is shown, the newest that has failed.
  let asked = 0;
  let taken = 0;
  let failed = 0;
  let loads = 0;
  /** The newest answer never came. */
  const isOld = () => failed > taken;
  const take = (before: Data | undefined, data: Data) =>
    keep && before !== undefined ? keep(before, data) : data;

  /** Ends once what is shown is as new as the call. Never fails. */
  async function reload(): Promise<void> {
    asked += 1;
    loads += 1;
    const mine = asked;
    try {
      const data = await load();
      if (mine < taken) return;
      taken = mine;
      // It may come after a later request has failed: it is shown, and so is that it may be old.
      const isUnsure = isOld();
      show(shown => ({ data: take(shown.data, data), error: isUnsure ? shown.error : '' }));
    } catch (failure) {
      failed = Math.max(failed, mine);
      if (isOld()) show(({ data }) => ({ data, error: getErrorText(failure) }));
    } finally {
      loads -= 1;
    }
  }
  /** After a change that the requests under way may not know of: their answers are dropped. */
  function outdate(): void {
    asked += 1;
    taken = asked;
  }
  return {
    reload,
    isOld,
    outdate,
    /** Takes over what an action has answered. */
    replace(data: Data): void {
      const isUnsure = loads > 0 || isOld();
      outdate();
      show(shown => ({ data: take(shown.data, data), error: '' }));
      // What is being loaded may not know of the action, but of what others have done since.
      if (isUnsure) void reload();
    },
    /** Drops the data, and the answers that are on their way. */
    forget(): void {
      outdate();
      show(() => ({ data: undefined, error: '' }));
    },
  };
}
