import type { DenItem, DenItemType } from '#contract/places/denLayout.ts';
import { isKeyOf } from '../../keys.ts';
import { TV_FOOTPRINT } from '../room/tv.ts';
import { DEN_CATALOG } from './catalog.ts';
import type { TintField } from './catalogEntry.ts';
import { rugAccentColor } from './rugAccentColor.ts';
import type { SlotContents } from './shelfProps.ts';
import { RUG_PATTERNS } from './variants.ts';

export const DEFAULT_LABEL_TEXT = 'My label';
export const DEFAULT_LABEL_COLOR = '#2a2018';
export const MAX_LABEL_LENGTH = 40;

/** False for furniture that only newer versions know. Such pieces keep their index in the den's list of items. */
export const isKnownItem = ({ type }: DenItem): boolean => isKeyOf(DEN_CATALOG, type);

/** Returns the width and depth of a piece or the TV when it faces south. */
export const itemFootprint = (
  type: DenItemType | 'tv',
): { readonly w: number; readonly d: number; readonly wall?: true } =>
  type === 'tv' ? TV_FOOTPRINT : DEN_CATALOG[type];

export const itemColor = (item: DenItem): string => item.color ?? DEN_CATALOG[item.type].color;

/**
 * Returns an additional colour of a piece for the editor, or undefined if the piece doesn't have that colour. The default
 * for a rug's pattern depends on the rug's main colour.
 */
export function itemTint(item: DenItem, field: TintField): string | undefined {
  const { tints, variants } = DEN_CATALOG[item.type];
  if (item[field] || !tints?.[field]) return item[field] ?? undefined;
  return variants === RUG_PATTERNS ? rugAccentColor(itemColor(item)) : tints[field];
}

export const slotCount = (type: DenItemType): number => DEN_CATALOG[type].slots?.length ?? 0;

/** Returns the contents of a piece's slots. If the owner has changed any of them, none of the defaults apply. */
export function itemSlots(item: DenItem): SlotContents {
  const usual = DEN_CATALOG[item.type].slots ?? [];
  const own = item.slots;
  return own ? usual.map((_, index) => own[index] ?? null) : usual;
}
