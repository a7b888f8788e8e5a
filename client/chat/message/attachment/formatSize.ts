const KILO = 1_024;
const MEGA = KILO * KILO;
const GIGA = KILO * MEGA;

/** Formats a file size, such as `0 B`, `2 KB` or `1.0 MB`. */
export function formatSize(bytes: number): string {
  if (bytes < KILO) return `${bytes} B`;
  return bytes < MEGA ? `${Math.round(bytes / KILO)} KB` : `${(bytes / MEGA).toFixed(1)} MB`;
}

/** Formats a file size for direct conversations, which also use `1.0 GB`. */
export const formatFileSize = (bytes: number): string =>
  bytes < GIGA ? formatSize(bytes) : `${(bytes / GIGA).toFixed(1)} GB`;
