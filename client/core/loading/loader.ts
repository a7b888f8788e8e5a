import { getFailureText } from '../requests/failure.ts';

export type LoadOptions<Data> = {
  load(): Promise<Data>;
  /** Defaults to the failure's own text. */
  getErrorText?(failure: unknown): string;
  /** Subscribes to events that show that the data may have changed on the server. Returns a function that unsubscribes. */
  follow?(onChange: () => void): () => void;
  /** Merges new data into the current data, so that unchanged parts stay the same objects. */
  keep?(known: Data, loaded: Data): Data;
};

export type LoadState<Data> = {
  /** Undefined until loaded. The data is kept if a later request fails. */
  readonly data: Data | undefined;
  /** Why the newest request failed. Empty if it didn't. */
  readonly error: string;
};

/** True if there is nothing to show because loading has failed. */
export const isUnavailable = ({ data, error }: LoadState<unknown>): boolean =>
  data === undefined && error !== '';

/**
 * Loads data from the server as often as needed, and passes each new state to `show`. Responses can overtake each
 * other: a response is dropped if a later request has already been answered. If the later request fails, the
 * earlier response still counts.
 */
export function createLoader<Data>(
  { load, getErrorText = getFailureText, keep }: LoadOptions<Data>,
  show: (next: (shown: LoadState<Data>) => LoadState<Data>) => void,
) {
  // The numbers of three requests: the newest, the one whose response is shown, and the newest that has failed.
  let newestId = 0;
  let shownId = 0;
  let failedId = 0;
  let runningCount = 0;
  /** True if a request has failed that is newer than the shown data, so newer data may exist. */
  const isOutdated = () => failedId > shownId;
  const merge = (before: Data | undefined, data: Data) =>
    keep && before !== undefined ? keep(before, data) : data;

  /** Resolves when the shown data is at least as new as this call, or when loading has failed. Never rejects. */
  async function reload(): Promise<void> {
    newestId += 1;
    runningCount += 1;
    const id = newestId;
    try {
      const data = await load();
      if (id < shownId) return;
      shownId = id;
      // The response to an earlier request can arrive after a later one has failed. Both the data and
      // the failure are shown then.
      const mayBeOutdated = isOutdated();
      show(shown => ({ data: merge(shown.data, data), error: mayBeOutdated ? shown.error : '' }));
    } catch (failure) {
      failedId = Math.max(failedId, id);
      if (isOutdated()) show(({ data }) => ({ data, error: getErrorText(failure) }));
    } finally {
      runningCount -= 1;
    }
  }
  /** Drops the responses to running requests. Call this after a change that they may not contain yet. */
  function dropRunning(): void {
    newestId += 1;
    shownId = newestId;
  }
  return {
    reload,
    isOutdated,
    dropRunning,
    /** Shows the data that an action has returned. */
    replace(data: Data): void {
      const mayBeOutdated = runningCount > 0 || isOutdated();
      dropRunning();
      show(shown => ({ data: merge(shown.data, data), error: '' }));
      // The dropped responses may have contained changes by other people.
      if (mayBeOutdated) void reload();
    },
    /** Drops the data, and the responses to running requests. */
    forget(): void {
      dropRunning();
      show(() => ({ data: undefined, error: '' }));
    },
  };
}
