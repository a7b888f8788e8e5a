import type { DenItem, DenLayout, DenTvPlacement } from '#contract/places/denLayout.ts';

/** The selection on the plan. The inspector shows its controls. */
export type Selection =
  { readonly kind: 'item' | 'wall'; readonly index: number } | { readonly kind: 'tv' | 'pendant' };

/** The result of an edit: the changed den, or why the edit isn't possible. Null if there was nothing to change. */
export type EditResult =
  | {
      readonly den: DenLayout;
      /** The new selection. Leave it out to keep the current one. */
      readonly selection?: Selection | null;
      /** The newly selected position in the list of windows. Leave it out to keep the current one. */
      readonly windowIndex?: number | null;
    }
  | { readonly notice: string }
  | null;

export const replaceItem = (den: DenLayout, index: number, item: DenItem): DenLayout => ({
  ...den,
  items: den.items.with(index, item),
});

export const isSamePosition = (one: DenTvPlacement, other: DenTvPlacement): boolean =>
  one.x === other.x && one.z === other.z && one.rot === other.rot;
