import type { DenLayout, PhotoPin } from '#contract/places/denLayout.ts';
import { isEqual } from '#core/records/equalRecords.ts';
import { mergePhotos } from './mergePhotos.ts';

/** Returns the parts that must fit together: furniture of a larger room wouldn't fit into a smaller one. */
const getFurnishing = ({ size, items, walls, windows, tv, pendant }: DenLayout) => ({
  size,
  // Photos are merged separately, because visitors add them.
  items: items.map(({ pins, ...item }) => item),
  walls,
  windows,
  tv,
  pendant,
});

type MergedDen = {
  readonly den: DenLayout;
  /** True if both sides changed the furniture, so that one of the two arrangements is lost. */
  readonly replaces: boolean;
  /** Photos that others added in the meantime, but that no board has room for. */
  readonly left: readonly PhotoPin[];
};

/**
 * Three-way merge of the owner's draft and the den that someone else has saved in the meantime. Colours, light and similar
 * fields are merged one by one, furniture as a whole. If both sides changed the same part, the draft wins.
 */
export function mergeDen(draft: DenLayout, original: DenLayout, current: DenLayout): MergedDen {
  const [mine, before, theirs] = [getFurnishing(draft), getFurnishing(original), getFurnishing(current)];
  const hasChanged = !isEqual(theirs, before);
  const isMine = !isEqual(mine, before) || !hasChanged;
  const { den, left } = isMine
    ? mergePhotos(draft, original, current)
    : mergePhotos(current, original, draft);
  const fields = Object.keys({ ...current, ...original, ...draft }) as (keyof DenLayout)[];
  const merged = fields.map(field => {
    if (field in before) return [field, den[field]];
    return [field, isEqual(draft[field], original[field]) ? current[field] : draft[field]];
  });
  return {
    // A field that one side removed is undefined here, not missing.
    den: Object.fromEntries(merged),
    replaces: isMine && hasChanged && !isEqual(mine, theirs),
    left,
  };
}
