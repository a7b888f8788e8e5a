/** The installation's origins: settings of the build. Without them the page's own server is used for everything. */
const withoutFinalSlash = (origin: string) => origin.replace(/\/+$/, '');

/** The server: REST calls, hubs, uploads and relative media addresses all begin with it. */
export const API_BASE = withoutFinalSlash(import.meta.env.VITE_API_BASE || globalThis.location?.origin || '');

/** Share links are built on it, so that they open in a browser. */
export const WEB_APP_ORIGIN = withoutFinalSlash(import.meta.env.VITE_WEB_APP_ORIGIN || API_BASE);

/** The host of the apps' downloads and of their release lists. */
export const DOWNLOAD_ORIGIN = withoutFinalSlash(import.meta.env.VITE_DOWNLOAD_ORIGIN || API_BASE);

/** The hosts of the game store's pictures and of the public media library. */
export const STORE_PICTURES = import.meta.env.VITE_GAME_PICTURES_ORIGIN || API_BASE;
export const MEDIA_LIBRARY = import.meta.env.VITE_MEDIA_LIBRARY_ORIGIN || API_BASE;

/** The sites of the GIF providers. Whatever lies there moves. */
export const GIF_DOMAINS: readonly string[] = [
  import.meta.env.VITE_GIPHY_DOMAIN ?? '',
  import.meta.env.VITE_KLIPY_DOMAIN ?? '',
]
  .filter(Boolean)
  .map(domain => domain.toLowerCase());

/** Where the covers lie of the songs that people listen to. */
const SONG_COVERS = ['scdn.co', 'spotifycdn.com'];

export const isOnDomain = (host: string, domains: readonly string[]): boolean =>
  domains.some(domain => host === domain || host.endsWith(`.${domain}`));

const isAbsolute = (path: string) => /^https?:\/\//i.test(path);

/** Where to load a picture, sound or video from: the server hands out paths of its own and absolute addresses. */
export function getMediaUrl(path: string): string {
  if (isAbsolute(path)) return path;
  // Without the slash, the path could go on with the name of the host.
  return path.startsWith('/') ? API_BASE + path : `${API_BASE}/${path}`;
}

const OWN_HOSTS = [API_BASE, WEB_APP_ORIGIN, STORE_PICTURES, MEDIA_LIBRARY].map(
  origin => URL.parse(origin)?.host,
);

/**
 * The host that would learn who looks, and when, if this loaded as soon as it is in sight. Null where it may: on one's own
 * server, at the GIF providers and on the other hosts that the build names.
 */
export function getForeignHost(path: string): string | null {
  const url = isAbsolute(path) && URL.parse(path);
  if (!url || OWN_HOSTS.includes(url.host)) return null;
  return isOnDomain(url.hostname, [...GIF_DOMAINS, ...SONG_COVERS]) ? null : url.host;
}

/** Where to load what shows by itself and can only lie on one's own server. Empty where it is said to lie elsewhere. */
export const getOwnMediaUrl = (path: string): string => (getForeignHost(path) ? '' : getMediaUrl(path));
