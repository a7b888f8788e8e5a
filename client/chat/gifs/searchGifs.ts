/*
 * Searches GIPHY or KLIPY and converts their different answers to the same `GifResult`.
 * `searchGifProvider` trims the query and picks the provider, whose function builds the URL, sends
 * the request and throws a `Failure` if the status isn't a success. The answers are read with
 * helpers that return an empty value for anything missing or of the wrong type, so one malformed
 * item doesn't spoil the rest. Items without a usable URL are dropped, so there may be fewer
 * results than `limit`.
 */
import { Failure } from '#core/requests/failure.ts';
import { GIPHY, KLIPY } from './providers.ts';

export type GifResult = {
  readonly id: string;
  readonly title: string;
  /** URL of a small animated version. */
  readonly preview: string;
  /** URL of the version to send. */
  readonly url: string;
  readonly mimeType: 'image/gif' | 'image/webp';
};

export type GifProvider = 'giphy' | 'klipy';

const ANSWER_TIMEOUT_MS = 15_000;

/**
 * Sends no cookies to the provider. If the time runs out, `fetch` rejects and the error goes to
 * the caller.
 */
const request = (url: URL) =>
  fetch(url, { credentials: 'omit', signal: AbortSignal.timeout(ANSWER_TIMEOUT_MS) });

/** Returns the value at a path in a response, or undefined. The response may contain anything. */
const getValue = (answer: unknown, ...path: readonly string[]): unknown =>
  path.reduce<unknown>(
    (found, name) => (Object(found) === found ? Reflect.get(Object(found), name) : undefined),
    answer,
  );

/**
 * Accepts numbers too, so the id 7 becomes "7". Objects and missing values become an empty text,
 * which lets callers use `||` to try the next place.
 */
const getText = (answer: unknown, ...path: readonly string[]): string => {
  const found = getValue(answer, ...path);
  return typeof found === 'string' || typeof found === 'number' ? String(found) : '';
};

const toList = (found: unknown): readonly unknown[] => (Array.isArray(found) ? found : []);

/** Keeps status 429 if any response had it, because it means too many requests. */
const createFailure = (...statuses: readonly number[]) =>
  new Failure('unsent', '', statuses.includes(429) ? 429 : statuses.at(-1));

/**
 * Needs both URLs, unlike `mapKlipyGifs`, where the main URL can also serve as the preview.
 */
const mapGiphyGifs = (items: readonly unknown[]): readonly GifResult[] =>
  items
    .map(item => ({
      id: getText(item, 'id'),
      title: getText(item, 'title') || 'GIF',
      preview: getText(item, 'images', 'fixed_width', 'url'),
      url: getText(item, 'images', 'downsized_medium', 'url') || getText(item, 'images', 'original', 'url'),
      mimeType: 'image/gif' as const,
    }))
    .filter(({ preview, url }) => preview && url);

async function searchGiphy(query: string, limit: number): Promise<readonly GifResult[]> {
  const url = new URL(query ? '/v1/gifs/search' : '/v1/gifs/trending', GIPHY.origin);
  url.searchParams.set('api_key', GIPHY.key);
  url.searchParams.set('limit', `${limit}`);
  url.searchParams.set('rating', 'pg-13');
  if (query) url.searchParams.set('q', query);

  const first = await request(url);
  // `set` replaces the first key and leaves the other parameters as they are, so the second
  // request is otherwise the same.
  url.searchParams.set('api_key', GIPHY.fallbackKey);
  // Any unsuccessful status leads to the second key. If `fetch` itself rejects, as without a
  // network, the second key is not tried.
  const last = first.ok ? first : await request(url);
  if (!last.ok) throw createFailure(first.status, last.status);
  return mapGiphyGifs(toList(getValue(await last.json(), 'data')));
}

/** Returns the URL of the first file that exists. Some responses contain the URL itself, others an object with it. */
const findFile = (item: unknown, ...files: readonly string[]): string => {
  // `md.gif` becomes the path `file`, `md`, `gif`. If there is an object instead of a text, the
  // first `getText` returns an empty text and the second looks for `url` in it.
  const found = files.map(file => {
    const path = ['file', ...file.split('.')];
    return getText(item, ...path) || getText(item, ...path, 'url');
  });
  // The results keep the order of `files`, so callers list the preferred file first.
  return found.find(Boolean) ?? '';
};

export const mapKlipyGifs = (items: readonly unknown[]): readonly GifResult[] =>
  items
    .map(item => {
      // Any GIF is preferred to a WebP, which is why the media type below has to be derived from
      // the URL that was found.
      const url = findFile(item, 'md.gif', 'hd.gif', 'original.gif', 'md.webp', 'hd.webp');
      return {
        id: getText(item, 'id'),
        title: getText(item, 'title') || getText(item, 'content_description') || 'GIF',
        preview: findFile(item, 'tiny.webp', 'md.webp') || url,
        url,
        mimeType: /\.webp(?=[?#]|$)/i.test(url) ? ('image/webp' as const) : ('image/gif' as const),
      };
    })
    .filter(({ url }) => url);

async function searchKlipy(query: string, limit: number): Promise<readonly GifResult[]> {
  // The key is part of the path here, so it is encoded to remain a single segment.
  const path = `/api/v1/${encodeURIComponent(KLIPY.key)}/gifs/${query ? 'search' : 'trending'}`;
  const url = new URL(path, KLIPY.origin);
  url.searchParams.set('per_page', `${limit}`);
  url.searchParams.set('page', '1');
  url.searchParams.set('customer_id', 'quorvel');
  if (query) url.searchParams.set('q', query);

  const answer = await request(url);
  if (!answer.ok) throw createFailure(answer.status);
  const data = getValue(await answer.json(), 'data');
  // The list is either directly in `data` or one level deeper, in `data.data`. Anything else gives
  // an empty list.
  return mapKlipyGifs(toList(Array.isArray(data) ? data : getValue(data, 'data')));
}

const SEARCH = { giphy: searchGiphy, klipy: searchKlipy };

/** Searches for GIFs. Without a query, returns those that are popular now. */
export const searchGifProvider = (query: string, limit: number, provider: GifProvider) =>
  SEARCH[provider](query.trim(), limit);
