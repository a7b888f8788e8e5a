import type { DenItemType } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import type { ItemGroup } from '#rules/den/furniture/catalogEntry.ts';
import { getKeys } from '#rules/keys.ts';
import { createTextFilter } from '#rules/text/foldText.ts';

export type CatalogTabId = 'furniture' | 'kitchen' | 'plants' | 'lighting' | 'decor' | 'walls' | 'style';

type CatalogTab = {
  readonly id: CatalogTabId;
  readonly emoji: string;
  readonly label: string;
  /** A longer name, if the label says too little. */
  readonly name?: string;
  /** The furniture groups in this tab. Empty for tabs with tools. */
  readonly groups: readonly ItemGroup[];
};

// biome-ignore format: a table reads best with a row on a line
export const CATALOG_TABS: readonly CatalogTab[] = [
  { id: 'furniture', emoji: '🛋️', label: 'Furniture', groups: ['Seating', 'Tables', 'Shelves', 'Living'] },
  { id: 'kitchen', emoji: '🍳', label: 'Kitchen & bath', groups: ['Kitchen', 'Bathroom'] },
  { id: 'plants', emoji: '🪴', label: 'Plants', groups: ['Plants'] },
  { id: 'lighting', emoji: '💡', label: 'Lighting', groups: ['Lighting'] },
  { id: 'decor', emoji: '🖼️', label: 'Decor', name: 'Walls & decor', groups: ['Rugs', 'Wall', 'Collectables'] },
  { id: 'walls', emoji: '🧱', label: 'Rooms', name: 'Build rooms', groups: [] },
  { id: 'style', emoji: '🎨', label: 'Style', name: 'Room style', groups: [] },
];

const ITEM_TYPES = getKeys(DEN_CATALOG);

export const getItemTypes = (group: ItemGroup): readonly DenItemType[] =>
  ITEM_TYPES.filter(type => DEN_CATALOG[type].group === group);

/** Finds furniture by its name, group or type. */
export function searchCatalog(words: string): readonly DenItemType[] {
  const finds = createTextFilter(words);
  return ITEM_TYPES.filter(type => {
    const { label, group } = DEN_CATALOG[type];
    return finds(`${label} ${group} ${type}`);
  });
}
