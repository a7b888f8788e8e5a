import type { CSSProperties } from 'react';
import { mediaUrl } from '#core/platform/origins.ts';

/** Lays somebody's nameplate picture behind their row, faded towards the name so that it stays readable. */
export function nameplateStyle(nameplateUrl: string | null): CSSProperties | undefined {
  if (!nameplateUrl) return undefined;
  const fade = 'linear-gradient(90deg, var(--bg-panel) 30%, transparent 160%)';
  return { background: `${fade}, center / cover no-repeat url(${JSON.stringify(mediaUrl(nameplateUrl))})` };
}
