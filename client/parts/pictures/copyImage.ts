import { drawPicture } from './drawPicture.ts';

/** Clipboards take no other kind of picture. */
async function toPngBlob(blob: Blob): Promise<Blob> {
  const bitmap = await createImageBitmap(blob);
  try {
    return await drawPicture(bitmap, pen => pen.drawImage(bitmap, 0, 0));
  } finally {
    bitmap.close();
  }
}

/** Whether the picture is in the clipboard now. Never fails. */
export async function copyPicture(load: () => Blob | Promise<Blob>): Promise<boolean> {
  // Both are missing on pages that were not loaded securely.
  if (!('ClipboardItem' in window) || !navigator.clipboard) return false;
  try {
    const png = (async () => {
      const picture = await load();
      return picture.type === 'image/png' ? picture : toPngBlob(picture);
    })();
    // Safari lets a page write only during the press itself, so the clipboard waits for the picture.
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': png })]);
    return true;
  } catch {
    return false;
  }
}

/** The same for the picture at that address. */
export const copyImageToClipboard = (url: string): Promise<boolean> =>
  copyPicture(async () => {
    const response = await fetch(url, { credentials: 'omit', signal: AbortSignal.timeout(30_000) });
    if (!response.ok) throw new Error(response.statusText);
    return response.blob();
  });
