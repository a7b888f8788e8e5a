/*
 * Keeps painted backdrops by id and puts the chosen one behind the scene. Showing and resizing
 * both redo the crop, since a texture from the cache may still have the crop of an earlier size.
 */
import type { Scene, Texture } from 'three';
import { createCache } from '#scene/cacheByKey.ts';
import { BACKDROP_ASPECT } from './backdropBrush.ts';
import type { BackdropId } from './backdrops.ts';
import { paintBackdrop } from './paintBackdrop.ts';

/** Shows a backdrop behind a scene, cropped to fill the view. Each backdrop is painted once. */
export function createBackdropView(scene: Scene) {
  const backdrops = createCache<BackdropId, Texture>();
  let shown: Texture | null = null;
  let aspect = 1;

  function cover(): void {
    if (!shown) return;
    const { repeat, offset } = shown;
    // In a square view, repeat.x is 0.75 and offset.x 0.125, so both sides lose an eighth.
    repeat.set(Math.min(1, aspect / BACKDROP_ASPECT), Math.min(1, BACKDROP_ASPECT / aspect));
    offset.set((1 - repeat.x) / 2, (1 - repeat.y) / 2);
  }
  return {
    show(id: BackdropId): void {
      shown = id === 'none' ? null : backdrops.get(id, () => paintBackdrop(id));
      scene.background = shown;
      cover();
    },
    resize(now: number): void {
      aspect = now;
      cover();
    },
    dispose: backdrops.dispose,
  };
}
