import type { DenLayout, PhotoPin } from '#contract/places/denLayout.ts';
import { isSame } from '#core/records/sameRecords.ts';
import { mergePhotos } from './mergePhotos.ts';

/** What has to fit together: the furniture of a larger room cannot stand in a smaller one. */
const furnishingOf = ({ size, items, walls, windows, tv, pendant }: DenLayout) => ({
  size,
  // The photos go by themselves: visitors bring them.
  items: items.map(({ pins, ...item }) => item),
  walls,
  windows,
  tv,
  pendant,
});

type MergedDen = {
  readonly den: DenLayout;
  /** Both have moved the furniture: one of the two arrangements is gone. */
  readonly replaces: boolean;
  /** Photos that others took meanwhile, and that find no board with room. */
  readonly left: readonly PhotoPin[];
};

/**
 * Lays what was changed in a den, from `begun` to `draft`, over what it has become elsewhere. Colours, light and the
 * like go one by one, the furniture as a whole. Where both have changed the same, the draft wins.
 */
export function mergeDen(draft: DenLayout, begun: DenLayout, current: DenLayout): MergedDen {
  const [mine, before, theirs] = [furnishingOf(draft), furnishingOf(begun), furnishingOf(current)];
  const hasChanged = !isSame(theirs, before);
  const isMine = !isSame(mine, before) || !hasChanged;
  const { den, left } = isMine ? mergePhotos(draft, begun, current) : mergePhotos(current, begun, draft);
  const fields = Object.keys({ ...current, ...begun, ...draft }) as (keyof DenLayout)[];
  const merged = fields.map(field => {
    if (field in before) return [field, den[field]];
    return [field, isSame(draft[field], begun[field]) ? current[field] : draft[field]];
  });
  return {
    // What one of them has taken away is undefined here, and not missing.
    den: Object.fromEntries(merged),
    replaces: isMine && hasChanged && !isSame(mine, theirs),
    left,
  };
}
