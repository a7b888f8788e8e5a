import { drawPicture } from './drawPicture.ts';

/** Converts a picture to PNG, because clipboards accept no other picture format. */
async function toPngBlob(blob: Blob): Promise<Blob> {
  const bitmap = await createImageBitmap(blob);
  try {
    return await drawPicture(bitmap, pen => pen.drawImage(bitmap, 0, 0));
  } finally {
    bitmap.close();
  }
}

/** Copies a picture. Resolves to true if it is on the clipboard. Never rejects. */
export async function copyPicture(load: () => Blob | Promise<Blob>): Promise<boolean> {
  // Browsers provide the clipboard only on pages loaded over HTTPS.
  if (!('ClipboardItem' in window) || !navigator.clipboard) return false;
  try {
    const png = (async () => {
      const picture = await load();
      return picture.type === 'image/png' ? picture : toPngBlob(picture);
    })();
    // Safari only lets a page write to the clipboard during the click event. So the clipboard gets a promise,
    // and waits for the picture.
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': png })]);
    return true;
  } catch {
    return false;
  }
}

/** Copies the picture at a URL. Resolves to true if it is on the clipboard. */
export const copyImageToClipboard = (url: string): Promise<boolean> =>
  copyPicture(async () => {
    const response = await fetch(url, { credentials: 'omit', signal: AbortSignal.timeout(30_000) });
    if (!response.ok) throw new Error(response.statusText);
    return response.blob();
  });
