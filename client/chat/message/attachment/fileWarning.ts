import { getForeignHost, getMediaUrl } from '#core/platform/origins.ts';

const getExtension = (path: string) => /\.[a-z0-9]{1,8}$/i.exec(path)?.[0].toLowerCase() ?? '';

/** Returns the real extension of a file, such as `.png`, if its name doesn't show it. Otherwise empty. */
export function getHiddenExtension(name: string, url: string): string {
  const extension = getExtension(URL.parse(getMediaUrl(url))?.pathname ?? url);
  // Files without an extension are stored as `.bin`.
  return extension === '.bin' || extension === getExtension(name) ? '' : extension;
}

/** Returns what a file's name doesn't show: its real extension, and its host if that isn't the app's own server. */
export function getFileWarning(name: string, url: string): string {
  const host = getForeignHost(url);
  return [getHiddenExtension(name, url), host && `from ${host}`].filter(Boolean).join(' ');
}
