const DEEP_LINK = 'quorvel://';

export const isDeepLink = (text: string) => text.startsWith(DEEP_LINK);

/**
 * True for HTTPS pages, and for links that start a game through the store's own program. Nothing else may be
 * opened outside the window.
 */
export const canOpenOutside = (url: string) => /^https:/i.test(url) || /^steam:\/\/run\/\d+$/.test(url);

const EMBEDS = ['https://www.youtube.com/embed/*', 'https://www.youtube-nocookie.com/embed/*'];

/** Video players refuse pages without a web address, so they get the web app's address as the referrer. */
export const refererRule = (webAppOrigin: string) => ({
  urls: EMBEDS,
  rewrite: (headers: Readonly<Record<string, string>>) => ({
    ...Object.fromEntries(Object.entries(headers).filter(([name]) => name.toLowerCase() !== 'referer')),
    Referer: `${webAppOrigin}/`,
  }),
});
