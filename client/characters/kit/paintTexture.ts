/*
 * Runs the drawing callback once on a fresh canvas and wraps the result as an sRGB texture;
 * without a 2D context the canvas stays blank.
 */
import { CanvasTexture, SRGBColorSpace } from 'three';

/** A texture painted in code. */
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
