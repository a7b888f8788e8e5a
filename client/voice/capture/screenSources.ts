import { create } from 'zustand';
import type { ScreenSource } from '#contract/desktop.ts';
import { once } from '#core/async.ts';
import { desktopBridge } from '#core/platform/desktopBridge.ts';

type ScreenSources = {
  /** What the user can share; null while nothing asks for it. */
  readonly sources: readonly ScreenSource[] | null;
};

/** The desktop application's question which screen or window to share. */
export const useScreenSources = create<ScreenSources>()(() => ({ sources: null }));

/** The list comes twice: at once, and again with pictures. None that is there already goes away. */
export function withKnownThumbnails(
  known: readonly ScreenSource[] | null,
  sources: readonly ScreenSource[],
): readonly ScreenSource[] {
  const thumbnails = new Map(known?.map(({ id, thumbnail }) => [id, thumbnail]));
  return sources.map(source => ({
    ...source,
    thumbnail: source.thumbnail || (thumbnails.get(source.id) ?? ''),
  }));
}

/** The application offers no way to stop listening. */
export const hearScreenSources = once(() =>
  desktopBridge().screen?.onSources(sources =>
    useScreenSources.setState(state => ({ sources: withKnownThumbnails(state.sources, sources) })),
  ),
);

/** Answers the question, with null for nothing at all. */
export function pickScreenSource(sourceId: string | null): void {
  if (!useScreenSources.getState().sources) return;
  useScreenSources.setState({ sources: null });
  desktopBridge().screen?.pick(sourceId);
}
