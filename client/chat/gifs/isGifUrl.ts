import { GIF_DOMAINS, isOnDomain } from '#core/platform/origins.ts';

/** True if a picture is animated, as far as its type and URL show. */
export function isGifUrl(url: string, type: string | null = null, domains = GIF_DOMAINS): boolean {
  if (type === 'image/gif' || /\.gif(?=[?#]|$)/i.test(url)) return true;
  // URLs on the app's own server are relative, so they need a base.
  const host = URL.parse(url, 'https://server.invalid')?.hostname ?? '';
  return isOnDomain(host, domains);
}
