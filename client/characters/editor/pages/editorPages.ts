/*
 * Defines the pages of the editor and decides which ones a family gets.
 */
import {
  Footprints,
  Hand,
  HatGlasses,
  IdCard,
  Palette,
  PawPrint,
  Ruler,
  ShelvingUnit,
  Shirt,
  Sparkles,
  WandSparkles,
} from 'lucide-react';
import type { CharacterFamily } from '#contract/people/character.ts';

/**
 * The order here is the order of the tabs. A new page also needs a case in the switch of
 * `EditorPages`, or its panel would stay empty.
 */
const EDITOR_PAGES = [
  { id: 'style', label: 'Style', icon: WandSparkles },
  { id: 'look', label: 'Body & outfit', icon: Shirt },
  { id: 'shape', label: 'Body shape', icon: Ruler },
  { id: 'colours', label: 'Colours', icon: Palette },
  { id: 'wear', label: 'Wear', icon: HatGlasses },
  { id: 'hold', label: 'Hold', icon: Hand },
  { id: 'motion', label: 'Motion', icon: Footprints },
  { id: 'effects', label: 'Effects', icon: Sparkles },
  { id: 'tag', label: 'Name tag', icon: IdCard },
  { id: 'pet', label: 'Pet', icon: PawPrint },
  { id: 'wardrobe', label: 'Wardrobe', icon: ShelvingUnit },
] as const;

/**
 * Derived from the list, so the ids are written down once.
 */
export type EditorPage = (typeof EDITOR_PAGES)[number]['id'];

/**
 * Returns the pages for a family. Only studio bodies can change their shape. Cute and anime
 * characters are chosen as a whole.
 */
export function getEditorPages(family: CharacterFamily) {
  const isWhole = family === 'cute' || family === 'anime';
  // The 'look' page is copied before its label changes, because the entries are shared between
  // calls. For studio all eleven pages remain; the other families get ten.
  return EDITOR_PAGES.filter(({ id }) => id !== 'shape' || family === 'studio').map(page =>
    page.id === 'look' && isWhole ? { ...page, label: 'Look' } : page,
  );
}
