import { ignoreFailure, singleFlight, wait } from '../async.ts';
import { useReloadNeeded } from '../platform/reloadNeeded.ts';
import { isServerReachable } from '../requests/isServerReachable.ts';

/** A dynamic import of a file whose default export is the view or function to use. */
export type Load<Part> = () => Promise<{ readonly default: Part }>;

/** When a file is preloaded: `next` is right after the first screen is shown, `soon` is some seconds later. */
export type Ahead = 'next' | 'soon';

/** The files to preload. Null as soon as `loadAhead` has started to load them. */
const waiting: Record<Ahead, (() => void)[] | null> = { next: [], soon: [] };

/**
 * Loads the files that were registered for `when`. Starts one file per task, so that a key press
 * never waits for all of them.
 */
export async function loadAhead(when: Ahead): Promise<void> {
  const preloads = waiting[when] ?? [];
  waiting[when] = null;
  for (const preload of preloads) {
    preload();
    await wait(0);
  }
}

/** Loads a file once, when it is first needed or in advance. After a failure, the next call tries again. */
export function lazyFile<Part>(load: Load<Part>, ahead?: Ahead) {
  let part: Part | null = null;
  const loadOnce = singleFlight(async () => {
    part ??= (await load()).default;
    return part;
  });
  const preload = () => void ignoreFailure(loadOnce(), 'it is loaded again when it is needed');
  if (ahead) {
    if (waiting[ahead]) waiting[ahead].push(preload);
    else preload();
  }
  return {
    getLoaded: () => part,
    preload,
    /** For something the user needs now. If only a reload of the page can help, a banner offers it. */
    load: (): Promise<Part> =>
      loadOnce().catch(async failure => {
        if (!(await isServerReachable())) throw failure;
        // The connection may have dropped for a moment. If the second try fails, too, a new version has replaced the file,
        // or the browser, such as Firefox, never requests a file again after a failure.
        return loadOnce().catch(secondFailure => {
          useReloadNeeded.setState({ isNeeded: true });
          throw secondFailure;
        });
      }),
  };
}

/** For code that isn't a view. Returns a function that loads the file's default export, and rejects if that isn't possible. */
export const lazyCode = <Part>(load: Load<Part>, ahead: Ahead): (() => Promise<Part>) =>
  lazyFile(load, ahead).load;
