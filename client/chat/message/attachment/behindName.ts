import { foreignHost, mediaUrl } from '#core/platform/origins.ts';

const endingOf = (path: string) => /\.[a-z0-9]{1,8}$/i.exec(path)?.[0].toLowerCase() ?? '';

/** The ending that a file really has, such as `.png`, where its name does not say it. Otherwise empty. */
export function hiddenEnding(name: string, url: string): string {
  const ending = endingOf(URL.parse(mediaUrl(url))?.pathname ?? url);
  // What has no ending of its own is kept under this one.
  return ending === '.bin' || ending === endingOf(name) ? '' : ending;
}

/** What a file's name does not tell: the ending that it really has, and that it lies on a foreign host. */
export function behindName(name: string, url: string): string {
  const host = foreignHost(url);
  return [hiddenEnding(name, url), host && `from ${host}`].filter(Boolean).join(' ');
}
