import { create } from 'zustand';
import type { ScreenSource } from '#contract/desktop.ts';
import { once } from '#core/async.ts';
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';

/** A screen or window in the list. If it has closed in the meantime, it stays in the list but can't be chosen. */
type OfferedSource = ScreenSource & { readonly isClosed?: boolean };

type ScreenSources = {
  /** The screens and windows to choose from. Null while the desktop app isn't asking. */
  readonly sources: readonly OfferedSource[] | null;
};

/** The desktop app's request to choose a screen or window. */
export const useScreenSources = create<ScreenSources>()(() => ({ sources: null }));

/**
 * The desktop app sends each list twice: immediately, and again with thumbnails and in another order. Nothing
 * may move while the user is about to press, so existing entries keep their position and thumbnail, and new
 * ones are added at the end.
 */
function updateInPlace(
  shown: readonly OfferedSource[],
  sources: readonly ScreenSource[],
): readonly OfferedSource[] {
  const found = new Map(sources.map(source => [source.id, source]));
  const known = new Set(shown.map(({ id }) => id));
  return [
    ...shown.map(source => {
      const now = found.get(source.id);
      return now ? { ...now, thumbnail: now.thumbnail || source.thumbnail } : { ...source, isClosed: true };
    }),
    ...sources.filter(({ id }) => !known.has(id)),
  ];
}

function handleSources(list: readonly ScreenSource[]) {
  const { sources } = useScreenSources.getState();
  useScreenSources.setState({ sources: sources ? updateInPlace(sources, list) : list });
}

/** Subscribes only once, because the desktop app has no way to unsubscribe. */
export const subscribeScreenSources = once(() => getDesktopBridge().screen?.onSources(handleSources));

/** Answers the request. Pass null to cancel. */
export function pickScreenSource(sourceId: string | null): void {
  if (!useScreenSources.getState().sources) return;
  useScreenSources.setState({ sources: null });
  getDesktopBridge().screen?.pick(sourceId);
}
