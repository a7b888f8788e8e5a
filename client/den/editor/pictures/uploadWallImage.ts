import { hasTooManyPixels, MAX_PICTURE_BYTES, TOO_MANY_PIXELS } from '#rules/den/pictures.ts';
import { denApi } from '../../denApi.ts';

async function loadImageSize(file: File) {
  const url = URL.createObjectURL(file);
  try {
    const picture = new Image();
    picture.src = url;
    await picture.decode().catch(() => {
      throw new Error('Could not read that image.');
    });
    return { width: picture.naturalWidth, height: picture.naturalHeight };
  } finally {
    URL.revokeObjectURL(url);
  }
}

/** Uploads a picture for the owner's den and returns its URL. Rejects with an error message for the owner. */
export async function uploadWallImage(file: File): Promise<string> {
  if (file.size > MAX_PICTURE_BYTES || !/\.(jpe?g|png|webp)$/i.test(file.name))
    throw new Error('Choose a JPEG, PNG or WebP image up to 100 MB.');
  if (hasTooManyPixels(await loadImageSize(file))) throw new Error(TOO_MANY_PIXELS);
  const { url } = await denApi.uploadDenPicture(file);
  return url;
}
