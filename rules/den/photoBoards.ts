import type { DenLayout, PhotoPin } from '#contract/places/denLayout.ts';
import { MAX_PINS } from './pictures.ts';

export const getPhotoBoards = ({ items }: DenLayout) => items.filter(({ type }) => type === 'photoBoard');

export const hasPhotoBoard = (den: DenLayout): boolean => getPhotoBoards(den).length > 0;

export const getPhotoPins = (den: DenLayout): readonly PhotoPin[] =>
  getPhotoBoards(den).flatMap(({ pins }) => pins ?? []);

/** Pins a photo to the first board with space. Returns null if there is none. */
export function pinPhoto(den: DenLayout, pin: PhotoPin): DenLayout | null {
  const board = getPhotoBoards(den).find(({ pins }) => (pins?.length ?? 0) < MAX_PINS);
  if (!board) return null;
  const pinned = { ...board, pins: [...(board.pins ?? []), pin] };
  return { ...den, items: den.items.map(item => (item === board ? pinned : item)) };
}

/** Replaces each photo in a den with the photos that `change` returns for it. An empty list removes the photo. */
export const changePins = (den: DenLayout, change: (pin: PhotoPin) => readonly PhotoPin[]): DenLayout => ({
  ...den,
  items: den.items.map(item => (item.pins ? { ...item, pins: item.pins.flatMap(change) } : item)),
});
