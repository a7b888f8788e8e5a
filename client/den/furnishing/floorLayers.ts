import type { DenItem } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { turnedFootprint } from '#rules/den/placement/quarterTurns.ts';

/** Minimum distance between two layers. Closer ones would flicker because of z-fighting. */
const HAIR = 0.0015;
/** The thickness of rugs, and the distance between their surface and the pattern drawn above it. */
export const PILE = { flat: 0.02, shag: 0.035 };
export const ABOVE_PILE = 0.002;

/** Returns the height of a flat piece's top; 0 for pieces that aren't flat. */
function rugTop({ type, variant }: DenItem): number {
  if (type !== 'rugRound' && type !== 'rugRect' && type !== 'bathMat') return 0;
  return (variant === 'shag' ? PILE.shag : PILE.flat) + ABOVE_PILE;
}

function isOver(one: DenItem, other: DenItem): boolean {
  const [width, depth] = turnedFootprint(DEN_CATALOG[one.type], one.rot);
  const [otherWidth, otherDepth] = turnedFootprint(DEN_CATALOG[other.type], other.rot);
  return (
    Math.abs(one.x - other.x) < (width + otherWidth) / 2 &&
    Math.abs(one.z - other.z) < (depth + otherDepth) / 2
  );
}

type Layer = {
  /** How far the piece is raised, so that a rug lies on top of earlier ones. */
  readonly lift: number;
  /** The height of the piece's shadow: above the rugs underneath, but below the rug that casts it. */
  readonly shadow: number;
};

/** Returns the heights at which each piece and its shadow lie on the floor. */
export function floorLayers(items: readonly DenItem[]): readonly Layer[] {
  const rugs: { readonly rug: DenItem; readonly top: number }[] = [];
  const topUnder = (item: DenItem) =>
    Math.max(0, ...rugs.map(({ rug, top }) => (isOver(item, rug) ? top : 0)));
  const flat = items.map(item => {
    const top = rugTop(item);
    if (top === 0) return null;
    const under = topUnder(item);
    const lift = under > 0 ? Math.max(0, under + 2 * HAIR - top) : 0;
    rugs.push({ rug: item, top: top + lift });
    return { lift, shadow: under + HAIR };
  });
  return items.map((item, index) => flat[index] ?? { lift: 0, shadow: topUnder(item) + HAIR });
}
