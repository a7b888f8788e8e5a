/**
 * Draws one of three decorative pictures, chosen by kind from a table of SVG shapes. The shapes
 * share three sets of colours made of CSS variables, so they follow the theme without rendering
 * again. The picture is hidden from screen readers, so the text beside it must carry the meaning.
 */
type Kind = 'servers' | 'channels' | 'pick';

const FRAME = { fill: 'var(--bg-input)', stroke: 'var(--line-strong)' };
const BAR = { fill: 'var(--bg-active)' };
const LIGHT = { fill: 'var(--accent)' };

/**
 * Coordinates are in the 160 by 120 view box, and later shapes cover earlier ones. In the channels
 * picture the rows end at x = 18 + 104 = 122, and the circle spans 126 ± 18, from 108 to 144, so
 * it must come after them. Its plus sign is centred on the same point, 126, 59.
 */
const PICTURES = {
  servers: (
    <>
      <rect x="14" y="16" width="34" height="88" rx="12" {...FRAME} />
      <circle cx="31" cy="36" r="10" {...LIGHT} />
      <circle cx="31" cy="62" r="10" {...BAR} />
      <rect x="56" y="16" width="90" height="88" rx="14" {...FRAME} />
      <rect x="68" y="32" width="46" height="9" rx="4.5" {...BAR} />
      <rect x="68" y="50" width="64" height="9" rx="4.5" {...BAR} />
      <rect x="68" y="68" width="36" height="9" rx="4.5" {...BAR} />
    </>
  ),
  channels: (
    <>
      <rect x="18" y="24" width="104" height="30" rx="12" {...FRAME} />
      <rect x="32" y="35" width="48" height="8" rx="4" {...BAR} />
      <rect x="18" y="64" width="104" height="30" rx="12" {...FRAME} />
      <rect x="32" y="75" width="62" height="8" rx="4" {...BAR} />
      <circle cx="126" cy="59" r="18" {...LIGHT} />
      <path d="M126 51v16M118 59h16" stroke="var(--on-accent)" strokeWidth="3" strokeLinecap="round" />
    </>
  ),
  pick: (
    <>
      <circle cx="30" cy="40" r="13" {...LIGHT} />
      <rect x="52" y="24" width="92" height="32" rx="12" {...FRAME} />
      <rect x="64" y="36" width="52" height="8" rx="4" {...BAR} />
      <circle cx="30" cy="84" r="13" fill="var(--info)" />
      <rect x="52" y="68" width="72" height="32" rx="12" {...FRAME} />
      <rect x="64" y="80" width="36" height="8" rx="4" {...BAR} />
    </>
  ),
};

/** A small picture of what is missing, in the theme's colours. */
export const EmptyStateArt = ({ kind }: { kind: Kind }) => (
  <svg width="160" height="120" viewBox="0 0 160 120" aria-hidden="true">
    {PICTURES[kind]}
  </svg>
);
