/*
 * Checks the size of a ringtone file, derives its display name and reads it into a data URL.
 */
import { MAX_RINGTONE_BYTES } from '#core/sounds/ringtone.ts';
import { cutText } from '#rules/text/cutText.ts';

const MEGABYTE = 1_048_576;

export const getRingtoneSizeError = (bytes: number): string | null =>
  bytes > MAX_RINGTONE_BYTES
    ? `File is ${(bytes / MEGABYTE).toFixed(1)} MB — the max is ${Math.round(MAX_RINGTONE_BYTES / MEGABYTE)} MB.`
    : null;

/**
 * Removes only the last extension: "porch.door.mp3" becomes "porch.door". ".mp3" leaves nothing,
 * so the fallback is used.
 */
export const getRingtoneName = (fileName: string): string =>
  cutText(fileName.replace(/\.[^.]*$/, ''), 64) || 'Custom ringtone';

/**
 * Rejects with the reader's own error if reading fails.
 */
export function readFileAsDataUrl(file: File): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
}
