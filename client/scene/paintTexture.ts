import { CanvasTexture, SRGBColorSpace } from 'three';

export function paintTexture(
  width: number,
  height: number,
  draw: (paint: CanvasRenderingContext2D) => void,
): CanvasTexture {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const paint = canvas.getContext('2d');
  if (paint) draw(paint);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/**
 * Returns a seeded random number generator, so that painted textures look the same each time. The numbers are from 0 to 1.
 */
export function repeatableRandom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state * 16807) % 2147483647;
    return state / 2147483647;
  };
}
