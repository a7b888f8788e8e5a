import { type Group, Light } from 'three';
import type { DenItem } from '#contract/places/denLayout.ts';
import { dimHalos } from '#rooms/themes/kit/halos.ts';
import type { RoomKit } from '#rooms/themes/kit/roomKit.ts';
import { itemColor, itemSlots } from '#rules/den/furniture/itemFields.ts';
import { TABLETOP_SLOTS, type Tabletop } from '#rules/den/furniture/shelfProps.ts';
import { buildShelfProps } from './props/shelves/shelfProps.ts';
import type { PropBuilder, PropToolkit } from './toolkit/propToolkit.ts';

const TABLETOPS: Readonly<Record<string, Tabletop>> = TABLETOP_SLOTS;

/** Builds a piece of furniture with the position, height and brightness that its owner chose. */
export function placeItem(kit: RoomKit, tools: PropToolkit, build: PropBuilder, item: DenItem): Group {
  const group = kit.group(item.x, item.z, (item.rot * Math.PI) / 2);
  build(group, item, itemColor(item));
  const { brightness, heightOffset, slots } = item;
  if (brightness != null) {
    group.traverse(part => {
      if (part instanceof Light) part.intensity *= brightness;
    });
    dimHalos(group, brightness);
  }
  // Add the offset, because some pieces set their own height when they are built.
  group.position.y += heightOffset ?? 0;
  const tabletop = TABLETOPS[item.type];
  if (tabletop && slots) buildShelfProps(tools, group, itemSlots(item), tabletop);
  return group;
}
