import { getFailureText } from '../requests/failure.ts';

export type LoadOptions<Data> = {
  load(): Promise<Data>;
  /** Defaults to the failure's own text. */
  getErrorText?(failure: unknown): string;
  /** Subscribes to events that show that the data may have changed on the server. Returns a function that unsubscribes. */
  follow?(onChange: () => void): () => void;
  /** Merges new data into the current data, so that unchanged parts stay the same objects. */
  merge?(shown: Data, loaded: Data): Data;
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
  { load, getErrorText = getFailureText, merge = (_, loaded) => loaded }: LoadOptions<Data>,
  show: (next: (shown: LoadState<Data>) => LoadState<Data>) => void,
) {
  // The numbers of three requests: the newest, the one whose response is shown, and the newest that has failed.
  let newestId = 0;
  let shownId = 0;
  let failedId = 0;
  /** True if a request has failed that is newer than the shown data, so newer data may exist. */
  const isOutdated = () => failedId > shownId;
  const showLoaded = (loaded: Data) =>
    show(({ data }) => ({ data: data === undefined ? loaded : merge(data, loaded), error: '' }));

  /** Resolves when the shown data is at least as new as this call, or when loading has failed. Never rejects. */
  async function reload(): Promise<void> {
    newestId += 1;
    const id = newestId;
    try {
      const data = await load();
      if (id < shownId) return;
      shownId = id;
      showLoaded(data);
    } catch (failure) {
      failedId = Math.max(failedId, id);
      if (isOutdated()) show(({ data }) => ({ data, error: getErrorText(failure) }));
    }
  }
  /** Drops the responses to running requests. They may not contain the last change yet. */
  function dropRunning(): void {
    newestId += 1;
    shownId = newestId;
  }
  return {
    reload,
    isOutdated,
    /** Shows the data that an action has returned. */
    replace(data: Data): void {
      // A request that is running or has failed could have contained changes by other people.
      const isNewest = shownId === newestId;
      dropRunning();
      showLoaded(data);
      if (!isNewest) void reload();
    },
    /** Drops the data, and the responses to running requests. */
    forget(): void {
      dropRunning();
      show(() => ({ data: undefined, error: '' }));
    },
  };
}
