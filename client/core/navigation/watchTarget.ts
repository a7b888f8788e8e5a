import { create } from 'zustand';
import type { WatchActivity } from '#contract/people/activity.ts';

/** What the watch dialog shows: a title by its TMDB id, or somebody's shared collection. */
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

/** Shows what somebody watched. False for a title that was entered by hand: the catalogue does not know it. */
export function openWatchActivity({ kind, tmdbId }: Pick<WatchActivity, 'kind' | 'tmdbId'>): boolean {
  if (tmdbId === null) return false;
  useWatchTarget.getState().open({ type: 'title', kind, id: tmdbId });
  return true;
}
