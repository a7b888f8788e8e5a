import type { WatchEntry, WatchKind, WatchStatus } from '#contract/library/watch.ts';
import { watchListLink } from '#core/navigation/watchLinks.ts';
import { formatCount } from '#core/text/format.ts';
import { WATCH_STATUSES } from './watchOptions.ts';

export const getKindText = (kind: WatchKind): string => (kind === 'tv' ? 'TV' : 'Movie');

/** Use this instead of `getKindText` if there are no other texts beside it. */
export const getLongKindText = (kind: WatchKind): string => (kind === 'tv' ? 'TV show' : 'Movie');

export const formatScore = (score: number): string => score.toFixed(1);

export const getStatusText = (status: WatchStatus): string =>
  WATCH_STATUSES.find(({ value }) => value === status)?.text ?? status;

/** Returns the progress in a show, like `S1 E4`. Null before the first episode. */
export const getEpisodeText = ({ season, episode }: Pick<WatchEntry, 'season' | 'episode'>): string | null =>
  season > 0 || episode > 0 ? `S${season} E${episode}` : null;

export const getListMessage = (name: string, token: string): string =>
  `${name} — a Watch collection\n${watchListLink(token)}`;

/** Describes the progress in a title that the user is watching. */
export function watchProgressText(entry: WatchEntry): string {
  const { kind, watchedEpisodes } = entry;
  if (watchedEpisodes) return `${formatCount(watchedEpisodes.length, 'episode')} tracked`;
  if (kind === 'movie') return 'Ready when you are';
  const last = getEpisodeText(entry);
  return last ? `Last watched: ${last}` : 'Your next episode is waiting';
}
