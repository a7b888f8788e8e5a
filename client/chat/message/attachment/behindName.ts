import { foreignHost, mediaUrl } from '#core/platform/origins.ts';

/** What kind of file a name says it is, if it says so. */
export const endingOf = (path: string): string | undefined =>
  /\.([a-z0-9]{1,8})$/i.exec(path)?.[1]?.toLowerCase();

/** What a file's name does not tell: the ending that it really has, and that it lies on a foreign host. */
export function behindName(name: string, url: string): string {
  const host = foreignHost(url);
  const ending = endingOf(URL.parse(mediaUrl(url))?.pathname ?? url);
  // What has no ending of its own is kept under this one.
  const isOther = ending && ending !== 'bin' && ending !== endingOf(name);
  return [isOther && `.${ending}`, host && `from ${host}`].filter(Boolean).join(' ');
}
