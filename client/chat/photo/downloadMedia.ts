import { hiddenEnding } from '../message/attachment/behindName.ts';

/** What the file at an address is called, or nothing. */
export function fileNameFromUrl(url: string): string {
  try {
    const { pathname } = new URL(url, window.location.href);
    return decodeURIComponent(pathname.split('/').at(-1) ?? '');
  } catch {
    return '';
  }
}

/** What a picture or clip is saved as. Its sender may call it a program, so it keeps the ending that it is stored under. */
export function savedName(url: string, name: string): string {
  const wanted = name.trim() || fileNameFromUrl(url) || 'image';
  return wanted + hiddenEnding(wanted, url);
}

/** `objectUrl` belongs to the page itself. */
export function saveObject(objectUrl: string, name: string): void {
  const link = document.createElement('a');
  link.href = objectUrl;
  link.download = name;
  document.body.append(link);
  link.click();
  link.remove();
}

/** Long enough for every browser to have taken the file over. */
const TAKEN_MS = 1_000;

/**
 * Saves a picture or clip as a file. Links alone cannot: browsers open what comes from another origin. What cannot be
 * fetched opens in a tab of its own.
 */
export async function downloadMedia(url: string, name = ''): Promise<void> {
  try {
    const response = await fetch(url, { credentials: 'omit' });
    if (!response.ok) throw new Error(`The file was answered with ${response.status}.`);
    const objectUrl = URL.createObjectURL(await response.blob());
    saveObject(objectUrl, savedName(url, name));
    setTimeout(URL.revokeObjectURL, TAKEN_MS, objectUrl);
  } catch {
    window.open(url, '_blank', 'noopener');
  }
}
