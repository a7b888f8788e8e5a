import type { CSSProperties } from 'react';
import { mediaUrl } from '#core/platform/origins.ts';

/**
 * Lays somebody's nameplate picture behind their row, faded towards the name so that it stays readable. It covers the row's
 * own background: a row that is hovered or open shows that by the colour of the fade, `--bg-panel`.
 */
export function nameplateStyle(nameplateUrl: string | null): CSSProperties | undefined {
  if (!nameplateUrl) return undefined;
  const fade =
    'linear-gradient(90deg, var(--bg-panel) 30%, color-mix(in srgb, var(--bg-panel) 72%, transparent))';
  return {
    // By these variables, high contrast knows the rows whose picture it takes away.
    '--plate': 1,
    '--text-dim': 'var(--text)',
    '--text-muted': 'var(--text)',
    background: `${fade}, center / cover no-repeat url(${JSON.stringify(mediaUrl(nameplateUrl))})`,
  };
}
