import { create } from 'zustand';
import type { ScreenSource } from '#contract/desktop.ts';
import { once } from '#core/async.ts';
import { desktopBridge } from '#core/platform/desktopBridge.ts';

/** One that the user is offered. What has closed meanwhile cannot be chosen any more. */
type OfferedSource = ScreenSource & { readonly isGone?: boolean };

type ScreenSources = {
  /** What the user can share; null while nothing asks for it. */
  readonly sources: readonly OfferedSource[] | null;
  /** The last question, whether or not it is answered. */
  readonly question: number;
};

/** The desktop application's question which screen or window to share. */
export const useScreenSources = create<ScreenSources>()(() => ({ sources: null, question: 0 }));

/**
 * The list comes twice: at once, and again with pictures, in an order of its own. Nothing may move under the hand that
 * is about to press: what is shown keeps its place and its picture, and what is new goes to the end.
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
  // After the choice, late updates of that list are ignored.
  else if (sources) useScreenSources.setState({ sources: updatedInPlace(sources, list) });
}

/** The application offers no way to stop listening. */
export const hearScreenSources = once(() => desktopBridge().screen?.onSources(hear));

/** Answers the question, with null for nothing at all. */
export function pickScreenSource(sourceId: string | null): void {
  const { sources, question } = useScreenSources.getState();
  if (!sources) return;
  useScreenSources.setState({ sources: null });
  desktopBridge().screen?.pick(sourceId, question);
}
