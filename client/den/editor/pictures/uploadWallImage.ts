import { MAX_PICTURE_BYTES, MAX_PICTURE_PIXELS } from '#rules/den/pictures.ts';
import { denApi } from '../../denApi.ts';

async function pixelsOf(file: File): Promise<number> {
  const address = URL.createObjectURL(file);
  try {
    const picture = new Image();
    picture.src = address;
    await picture.decode();
    return picture.naturalWidth * picture.naturalHeight;
  } finally {
    URL.revokeObjectURL(address);
  }
}

/** Stores a picture for the owner's den and gives its address. Fails with a text for the owner. */
export async function uploadWallImage(file: File): Promise<string> {
  if (file.size > MAX_PICTURE_BYTES || !/\.(jpe?g|png|webp)$/i.test(file.name))
    throw new Error('Choose a JPEG, PNG or WebP image up to 100 MB.');
  if ((await pixelsOf(file)) > MAX_PICTURE_PIXELS)
    throw new Error('Image dimensions are too large (maximum 64 megapixels).');
  const { url } = await denApi.uploadDenPicture(file);
  return url;
}
