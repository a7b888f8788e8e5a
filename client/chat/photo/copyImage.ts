import { drawPicture } from '#parts/pictures/drawPicture.ts';

/** Clipboards take no other kind of picture. */
export async function toPngBlob(blob: Blob): Promise<Blob> {
  const bitmap = await createImageBitmap(blob);
  try {
    return await drawPicture(bitmap, pen => pen.drawImage(bitmap, 0, 0));
  } finally {
    bitmap.close();
  }
}

/** Whether the picture at that address is in the clipboard now. Never fails. */
export async function copyImageToClipboard(url: string): Promise<boolean> {
  // Both are missing on pages that were not loaded securely.
  if (!('ClipboardItem' in window) || !navigator.clipboard) return false;
  try {
    const response = await fetch(url, { credentials: 'omit', signal: AbortSignal.timeout(30_000) });
    if (!response.ok) return false;
    const blob = await response.blob();
    const png = blob.type === 'image/png' ? blob : await toPngBlob(blob);
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': png })]);
    return true;
  } catch {
    return false;
  }
}
