import { create } from 'zustand';
import type { ScreenSource } from '#contract/desktop.ts';
import { once } from '#core/async.ts';
import { desktopBridge } from '#core/platform/desktopBridge.ts';

/** A screen or window in the list. If it has closed in the meantime, it stays in the list but can't be chosen. */
type OfferedSource = ScreenSource & { readonly isGone?: boolean };

type ScreenSources = {
  /** The screens and windows to choose from. Null while the desktop app isn't asking. */
  readonly sources: readonly OfferedSource[] | null;
  /** Number of the last request, answered or not. */
  readonly question: number;
};

/** The desktop app's request to choose a screen or window. */
export const useScreenSources = create<ScreenSources>()(() => ({ sources: null, question: 0 }));

/**
 * The desktop app sends each list twice: immediately, and again with thumbnails and in another order. Nothing
 * may move while the user is about to press, so existing entries keep their position and thumbnail, and new
 * ones are added at the end.
 */
function updatedInPlace(
  shown: readonly OfferedSource[],
  sources: readonly ScreenSource[],
): readonly OfferedSource[] {
  const found = new Map(sources.map(source => [source.id, source]));
  const known = new Set(shown.map(({ id }) => id));
  return [
    ...shown.map(source => {
      const now = found.get(source.id);
      return now ? { ...now, thumbnail: now.thumbnail || source.thumbnail } : { ...source, isGone: true };
    }),
    ...sources.filter(({ id }) => !known.has(id)),
  ];
}

function hear(list: readonly ScreenSource[], question: number) {
  const { sources, question: last } = useScreenSources.getState();
  if (question !== last) useScreenSources.setState({ sources: list, question });
  // After the user has chosen, ignore late updates of the same list.
  else if (sources) useScreenSources.setState({ sources: updatedInPlace(sources, list) });
}

/** Subscribes only once, because the desktop app has no way to unsubscribe. */
export const hearScreenSources = once(() => desktopBridge().screen?.onSources(hear));

/** Answers the request. Pass null to cancel. */
export function pickScreenSource(sourceId: string | null): void {
  const { sources, question } = useScreenSources.getState();
  if (!sources) return;
  useScreenSources.setState({ sources: null });
  desktopBridge().screen?.pick(sourceId, question);
}
