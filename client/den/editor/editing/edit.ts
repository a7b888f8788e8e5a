import type { DenItem, DenLayout, DenTvPlacement } from '#contract/places/denLayout.ts';

/** What the inspector shows. */
export type Selection =
  { readonly kind: 'item' | 'wall'; readonly index: number } | { readonly kind: 'tv' | 'pendant' };

/** What became of an edit: the den after it, or why it cannot be. Null: there was nothing to do. */
export type Edited =
  | {
      readonly den: DenLayout;
      /** Selected from now on; absent leaves the selection as it is. */
      readonly selection?: Selection | null;
      /** The same for the list of windows, as a position in it. */
      readonly windowIndex?: number | null;
    }
  | { readonly notice: string }
  | null;

export const replaceItem = (den: DenLayout, index: number, item: DenItem): DenLayout => ({
  ...den,
  items: den.items.with(index, item),
});

export const isSamePlace = (one: DenTvPlacement, other: DenTvPlacement): boolean =>
  one.x === other.x && one.z === other.z && one.rot === other.rot;
