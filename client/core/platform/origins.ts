/**
 * The installation's origins, which are set when the client is built. Without them, everything uses the page's own server.
 */

const withoutFinalSlash = (origin: string) => origin.replace(/\/+$/, '');

/** The server. REST calls, hubs, uploads and relative media addresses start with this. */
export const API_BASE = withoutFinalSlash(import.meta.env.VITE_API_BASE || globalThis.location?.origin || '');

/** Links to share start with this, so that they open in a browser. */
export const WEB_APP_ORIGIN = withoutFinalSlash(import.meta.env.VITE_WEB_APP_ORIGIN || API_BASE);

/** The host of the apps' downloads and release lists. */
export const DOWNLOAD_ORIGIN = withoutFinalSlash(import.meta.env.VITE_DOWNLOAD_ORIGIN || API_BASE);

/** The hosts of the game store's pictures and of the public media library. */
export const STORE_PICTURES = import.meta.env.VITE_GAME_PICTURES_ORIGIN || API_BASE;
export const MEDIA_LIBRARY = import.meta.env.VITE_MEDIA_LIBRARY_ORIGIN || API_BASE;

/** The domains of the GIF providers. Everything from there is animated. */
export const GIF_DOMAINS: readonly string[] = [
  import.meta.env.VITE_GIPHY_DOMAIN ?? '',
  import.meta.env.VITE_KLIPY_DOMAIN ?? '',
]
  .filter(Boolean)
  .map(domain => domain.toLowerCase());

export const isOnDomain = (host: string, domains: readonly string[]): boolean =>
  domains.some(domain => host === domain || host.endsWith(`.${domain}`));

const isAbsolute = (path: string) => /^https?:\/\//i.test(path);

/** Returns the URL of a picture, sound or video. The server sends its own paths and absolute URLs. */
export function getMediaUrl(path: string): string {
  if (isAbsolute(path)) return path;
  // Without the slash, the path could continue the name of the host.
  return path.startsWith('/') ? API_BASE + path : `${API_BASE}/${path}`;
}
