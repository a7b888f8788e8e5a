import { WEB_APP_ORIGIN } from '../platform/origins.ts';
import type { WatchTarget } from './watchTarget.ts';

/** Links to a title or a shared collection. They open in the app and in any browser. */

export const watchTitleLink = (kind: 'movie' | 'tv', id: number): string =>
  `${WEB_APP_ORIGIN}/?watch=title/${kind}/${id}`;

export const watchListLink = (token: string): string =>
  `${WEB_APP_ORIGIN}/?watch=list/${encodeURIComponent(token)}`;

const TITLE = /^title\/(movie|tv)\/([1-9]\d*)$/;
const LIST = /^list\/([\da-f]{8}-[\da-f]{4}-[\da-f]{4}-[\da-f]{4}-[\da-f]{12})$/i;
const MAX_ID = 2 ** 31 - 1;

/** Returns the target of a watch link, or null for any other text. */
export function parseWatchLink(text: string): WatchTarget | null {
  if (!URL.canParse(text)) return null;
  const { origin, pathname, searchParams } = new URL(text);
  if (origin !== WEB_APP_ORIGIN || pathname !== '/') return null;
  const watch = searchParams.get('watch') ?? '';

  const [, kind, digits] = TITLE.exec(watch) ?? [];
  const id = Number(digits);
  if (kind && id <= MAX_ID) return { type: 'title', kind: kind === 'tv' ? 'tv' : 'movie', id };
  const [, token] = LIST.exec(watch) ?? [];
  return token ? { type: 'list', token } : null;
}
