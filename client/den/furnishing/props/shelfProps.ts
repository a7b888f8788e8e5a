/*
 * Builds a small thing, such as a book or a mug, from a list of parts laid out around the origin,
 * then shifts that list to the given point and adds it to the parent group. A thing with no entry
 * in the table gives an empty list.
 */
import type { Group } from 'three';
import type { ItemSlot, ShelfPropId } from '#contract/places/denLayout.ts';
import { SHELF_PROPS } from '#rules/den/furniture/shelfProps.ts';
import { mixColors } from '../toolkit/colors.ts';
import type { Part } from '../toolkit/parts.ts';
import type { PropToolkit } from '../toolkit/propToolkit.ts';

type Colors = { readonly color: string; readonly light: string };

const PARTS: { readonly [Prop in ShelfPropId]?: (colors: Colors) => readonly Part[] } = {
  book: ({ color, light }) => [
    ['box', [0.05, 0.24, 0.17], [-0.02, 0.12, 0], color, { corner: 0.005 }],
    ['box', [0.052, 0.02, 0.172], [-0.02, 0.18, 0], light],
    ['box', [0.045, 0.2, 0.16], [0.04, 0.1, 0], light, { corner: 0.005, turn: [0, 0, 0.15] }],
  ],
  mug: ({ color }) => [
    ['cylinder', [0.045, 0.04, 0.1], [0, 0.05, 0], color],
    ['cylinder', [0.039, 0.039, 0.004], [0, 0.0995, 0], '#5a3420'],
    ['ring', [0.025, 0.008], [0.05, 0.05, 0], color],
  ],
};

/** One of the small things that owners put on shelves and tables, standing at a point of the piece. */
export function buildShelfProp(
  { add }: PropToolkit,
  parent: Group,
  { prop, color = SHELF_PROPS[prop]?.color }: ItemSlot,
  [x, y]: readonly [x: number, y: number],
): void {
  const own = color ?? '#cccccc';
  const parts = PARTS[prop]?.({ color: own, light: mixColors(own, '#ffffff', 0.35) }) ?? [];
  // Only x and y move, so at [0.38, 1] the first box of a book lands at [0.36, 1.12, 0]. The cast
  // is needed because rebuilding the tuple loses the link between a shape and its sizes.
  add(
    parent,
    parts.map(
      ([shape, size, [left, up, front], ...look]) =>
        [shape, size, [x + left, y + up, front], ...look] as Part,
    ),
  );
}
