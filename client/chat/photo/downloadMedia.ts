/** Returns the file name in a URL, or an empty string. */
function fileNameFromUrl(url: string): string {
  try {
    const { pathname } = new URL(url, window.location.href);
    return decodeURIComponent(pathname.split('/').at(-1) ?? '');
  } catch {
    return '';
  }
}

const getExtension = (path: string) => /\.[a-z0-9]{1,8}$/i.exec(path)?.[0].toLowerCase() ?? '';

/** Returns the name for saving a picture or clip. It always ends with the extension that the file is stored with. */
export function getDownloadName(url: string, name: string): string {
  const wanted = name.trim() || fileNameFromUrl(url) || 'image';
  const extension = getExtension(fileNameFromUrl(url));
  // Files without an extension are stored as `.bin`.
  return extension === '.bin' || extension === getExtension(wanted) ? wanted : wanted + extension;
}

/** Saves an object URL of this page under a name. Browsers ignore the name for other origins. */
function saveObject(objectUrl: string, name: string): void {
  const link = document.createElement('a');
  link.href = objectUrl;
  link.download = name;
  document.body.append(link);
  link.click();
  link.remove();
}

/** Long enough for every browser to have read the file. */
const TAKEN_MS = 1_000;

/**
 * Saves a picture or clip as a file. A link isn't enough, because browsers open files from other origins instead. If the
 * file can't be loaded, it opens in a new tab.
 */
export async function downloadMedia(url: string, name = ''): Promise<void> {
  try {
    const response = await fetch(url, { credentials: 'omit' });
    if (!response.ok) throw new Error(`The file was answered with ${response.status}.`);
    const objectUrl = URL.createObjectURL(await response.blob());
    saveObject(objectUrl, getDownloadName(url, name));
    setTimeout(URL.revokeObjectURL, TAKEN_MS, objectUrl);
  } catch {
    window.open(url, '_blank', 'noopener');
  }
}
