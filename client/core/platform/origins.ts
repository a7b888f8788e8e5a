/** The installation's origins: settings of the build. Without them the page's own server is used for everything. */
const withoutFinalSlash = (origin: string) => origin.replace(/\/+$/, '');

/** The server: REST calls, hubs, uploads and relative media addresses all begin with it. */
export const API_BASE = withoutFinalSlash(import.meta.env.VITE_API_BASE || globalThis.location?.origin || '');

/** Share links are built on it, so that they open in a browser. */
export const WEB_APP_ORIGIN = withoutFinalSlash(import.meta.env.VITE_WEB_APP_ORIGIN || API_BASE);

/** The host of the apps' downloads and of their release lists. */
export const DOWNLOAD_ORIGIN = withoutFinalSlash(import.meta.env.VITE_DOWNLOAD_ORIGIN || API_BASE);

/** Where to load a picture, sound or video from: the server hands out paths of its own and absolute addresses. */
export function mediaUrl(path: string): string {
  return /^https?:\/\//i.test(path) ? path : API_BASE + path;
}
