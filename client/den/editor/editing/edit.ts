import type { DenItem, DenLayout } from '#contract/places/denLayout.ts';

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
