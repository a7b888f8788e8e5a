import { drawPicture } from '#parts/pictures/drawPicture.ts';

const MAX_SIDE = 1_600;
const MAX_BYTES = 3_145_728;
/** JPEG qualities, in the order in which they are tried. */
const QUALITIES = [0.88, 0.7, 0.5] as const;

type Size = { readonly width: number; readonly height: number };

/** Returns the size in which a picture is saved: unchanged, or reduced to the maximum side length. */
export function getReducedSize({ width, height }: Size): Size {
  const scale = Math.min(1, MAX_SIDE / Math.max(width, height));
  return {
    width: Math.max(1, Math.round(width * scale)),
    height: Math.max(1, Math.round(height * scale)),
  };
}

/** Tries the qualities in order. Returns the first encoding that is small enough, or undefined if none is. */
export async function findSmallEnough<File extends { readonly size: number }>(
  encode: (quality: number) => Promise<File>,
): Promise<File | undefined> {
  for (const quality of QUALITIES) {
    const file = await encode(quality);
    if (file.size <= MAX_BYTES) return file;
  }
  return undefined;
}

/** Prepares a picture from the user's device for pinning. Rejects with an error message for the user. */
export async function preparePhoto(file: File): Promise<Blob> {
  if (!/\.(jpe?g|png|webp)$/i.test(file.name)) throw new Error('Choose a JPEG, PNG or WebP image.');
  const photo = await encodePhoto(file).catch(() => {
    throw new Error('Could not read that image.');
  });
  if (!photo) throw new Error('That picture is too large to pin.');
  return photo;
}

async function encodePhoto(file: File): Promise<Blob | undefined> {
  const picture = await createImageBitmap(file);
  try {
    const size = getReducedSize(picture);
    return await findSmallEnough(quality =>
      drawPicture({ ...size, type: 'image/jpeg', quality }, pen =>
        pen.drawImage(picture, 0, 0, size.width, size.height),
      ),
    );
  } finally {
    picture.close();
  }
}
