import type { DragEvent } from 'react';

/** Data type of a dragged tile's number. */
const TILE_TYPE = 'text/okey-tile';

export const getTileDragProps = (tile: number) => ({
  draggable: true,
  onDragStart({ dataTransfer }: DragEvent) {
    dataTransfer.setData(TILE_TYPE, String(tile));
    dataTransfer.effectAllowed = 'move' as const;
  },
});

/** Props for an element on which tiles can be dropped. `onDrop` also receives the element under the pointer. */
export const getTileDropProps = (onDrop: (tile: number, target: Element) => void) => ({
  onDragOver(event: DragEvent) {
    if (!event.dataTransfer.types.includes(TILE_TYPE)) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = 'move';
  },
  onDrop(event: DragEvent) {
    const tile = event.dataTransfer.getData(TILE_TYPE);
    if (tile === '' || !(event.target instanceof Element)) return;
    event.preventDefault();
    onDrop(Number(tile), event.target);
  },
});
