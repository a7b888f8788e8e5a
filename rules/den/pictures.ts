import type { ImageCrop } from '#contract/places/denLayout.ts';
import { isRecord, isWithin } from './values.ts';

export const DEFAULT_FRAME_CROP: ImageCrop = { fit: 'contain', zoom: 1, x: 0, y: 0 };
/** Default crop for cards, posters, and photos on a board. */
export const DEFAULT_PHOTO_CROP: ImageCrop = { fit: 'cover', zoom: 1, x: 0, y: 0 };

/** Address of a picture that was uploaded for a den. Frames, posters and cards only accept these. */
export const DEN_IMAGE_PATTERN = /^\/api\/uploads\/[\da-f]{32}_[\da-f]{32}\.(jpg|png|webp)$/;
/** Photo boards also accept photos that were taken in the room. */
export const PIN_IMAGE_PATTERN =
  /^\/api\/uploads\/([\da-f]{32}_[\da-f]{32}\.(jpg|png|webp)|[\da-f]{32}\.(jpe?g|png|webp))$/;

export const MAX_PICTURE_BYTES = 100 * 1024 * 1024;
const MAX_PICTURE_PIXELS = 64_000_000;
/** True if a picture is too large for devices to draw, even if its file is small. */
export const hasTooManyPixels = ({
  width,
  height,
}: {
  readonly width: number;
  readonly height: number;
}): boolean => width * height > MAX_PICTURE_PIXELS;
export const TOO_MANY_PIXELS = 'Image dimensions are too large (maximum 64 megapixels).';

export const MAX_PINS = 12;
export const MAX_CAPTION_LENGTH = 80;

export const isValidCrop = (crop: unknown): boolean =>
  isRecord(crop) &&
  (crop.fit === 'contain' || crop.fit === 'cover') &&
  isWithin(crop.zoom, 1, 4) &&
  isWithin(crop.x, -1, 1) &&
  isWithin(crop.y, -1, 1);
