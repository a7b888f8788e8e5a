import type { DragEvent } from 'react';

/** Under this type a dragged tile tells what it is. */
const TILE_TYPE = 'text/okey-tile';

/** For a tile that can be dragged. */
export const draggedTile = (tile: number) => ({
  draggable: true,
  onDragStart({ dataTransfer }: DragEvent) {
    dataTransfer.setData(TILE_TYPE, String(tile));
    dataTransfer.effectAllowed = 'move' as const;
  },
});

/** For what takes tiles. `onDrop` also gets what lay under the pointer. */
export const takesTiles = (onDrop: (tile: number, target: Element) => void) => ({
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
