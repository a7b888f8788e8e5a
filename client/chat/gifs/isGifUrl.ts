import { GIF_DOMAINS, isAt } from '#core/platform/origins.ts';

/** Whether a picture moves, as far as its type and address tell. */
export function isGifUrl(url: string, type: string | null = null, domains = GIF_DOMAINS): boolean {
  if (type === 'image/gif' || /\.gif(?=[?#]|$)/i.test(url)) return true;
  // Addresses on the own server have no host.
  const host = URL.parse(url, 'https://server.invalid')?.hostname ?? '';
  return isAt(host, domains);
}
