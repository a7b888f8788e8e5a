import type { CSSProperties } from 'react';
import { getMediaUrl } from '#core/platform/origins.ts';

/**
 * Returns styles that show a person's nameplate picture behind their row. It fades towards the name, so that the name
 * stays readable. The picture also covers the row's own background, so hovered and open rows change the colour of the
 * fade instead, `--bg-panel`.
 */
export function nameplateStyle(nameplateUrl: string | null): CSSProperties | undefined {
  if (!nameplateUrl) return undefined;
  const fade =
    'linear-gradient(90deg, var(--bg-panel) 30%, color-mix(in srgb, var(--bg-panel) 72%, transparent))';
  return {
    // High contrast mode recognises these rows by this variable, and removes the picture.
    '--plate': 1,
    '--text-dim': 'var(--text)',
    '--text-muted': 'var(--text)',
    background: `${fade}, center / cover no-repeat url(${JSON.stringify(getMediaUrl(nameplateUrl))})`,
  };
}
