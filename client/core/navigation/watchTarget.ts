import { create } from 'zustand';
import type { WatchActivity } from '#contract/people/activity.ts';

/** The content of the watch dialog: a title by its TMDB id, or someone's shared collection. */
export type WatchTarget =
  | { readonly type: 'title'; readonly kind: 'movie' | 'tv'; readonly id: number }
  | { readonly type: 'list'; readonly token: string };

type WatchTargetState = {
  readonly target: WatchTarget | null;
  open(target: WatchTarget): void;
  close(): void;
};

/** The watch dialog is open while there is a target. */
export const useWatchTarget = create<WatchTargetState>()(set => ({
  target: null,
  open: target => set({ target }),
  close: () => set({ target: null }),
}));

/**
 * Shows what someone is watching. Returns false for a title that was entered by hand, because the
 * catalogue doesn't contain it.
 */
export function openWatchActivity({ kind, tmdbId }: Pick<WatchActivity, 'kind' | 'tmdbId'>): boolean {
  if (tmdbId === null) return false;
  useWatchTarget.getState().open({ type: 'title', kind, id: tmdbId });
  return true;
}
