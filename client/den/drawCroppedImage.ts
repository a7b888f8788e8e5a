import type { ImageCrop } from '#contract/places/denLayout.ts';
import { hasTooManyPixels } from '#rules/den/pictures.ts';

type Rect = { readonly x: number; readonly y: number; readonly w: number; readonly h: number };

/** Colour around a picture that doesn't fill its frame, and in the whole frame while the picture loads. */
export const BEHIND_PICTURES = '#172d32';

export const canDraw = ({ naturalWidth: width, naturalHeight: height }: HTMLImageElement): boolean =>
  width > 0 && !hasTooManyPixels({ width, height });

/** Draws a loaded picture into its frame: a part of the canvas, or all of it. */
export function drawCroppedImage(
  paint: CanvasRenderingContext2D,
  image: HTMLImageElement,
  crop: ImageCrop,
  { x, y, w, h }: Rect = { x: 0, y: 0, w: paint.canvas.width, h: paint.canvas.height },
): void {
  if (!canDraw(image)) return;
  const fits = [w / image.naturalWidth, h / image.naturalHeight];
  const scale = (crop.fit === 'cover' ? Math.max(...fits) : Math.min(...fits)) * crop.zoom;
  const [width, height] = [image.naturalWidth * scale, image.naturalHeight * scale];
  // The crop only moves the picture in directions where it is larger than its frame.
  const left = x + (w - width) / 2 - (Math.max(0, width - w) / 2) * crop.x;
  const top = y + (h - height) / 2 - (Math.max(0, height - h) / 2) * crop.y;
  paint.save();
  paint.beginPath();
  paint.rect(x, y, w, h);
  paint.clip();
  paint.fillStyle = BEHIND_PICTURES;
  paint.fillRect(x, y, w, h);
  paint.drawImage(image, left, top, width, height);
  paint.restore();
}
