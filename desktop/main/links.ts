const DEEP_LINK = 'quorvel://';

export const isDeepLink = (text: string) => text.startsWith(DEEP_LINK);

/** Only web pages over a safe line, and games that the store's own program starts, may leave the window. */
export const mayLeaveTheApp = (url: string) => /^https:/i.test(url) || /^steam:\/\/run\/\d+$/.test(url);

const EMBEDS = ['https://www.youtube.com/embed/*', 'https://www.youtube-nocookie.com/embed/*'];

/** Video players refuse pages without an address on the web: they are told that of the web app. */
export const refererRule = (webAppOrigin: string) => ({
  urls: EMBEDS,
  rewrite: (headers: Readonly<Record<string, string>>) => ({
    ...Object.fromEntries(Object.entries(headers).filter(([name]) => name.toLowerCase() !== 'referer')),
    Referer: `${webAppOrigin}/`,
  }),
});
