/*
 * Takes uploaded pictures for dens, checks them and stores them in database.files under a new
 * address. storeDenPicture does the storing alone and checks nothing, so its callers must have
 * read the image first.
 */
import { randomBytes } from 'node:crypto';
import type { denEndpoints } from '#contract/places/dens.ts';
import { hasTooManyPixels, MAX_PICTURE_BYTES, TOO_MANY_PIXELS } from '#rules/den/pictures.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { recordUpload } from '../installation/record/uploads.ts';
import { readUploadedFile } from '../messages/media.ts';
import type { Handlers } from '../web/handlers.ts';
import { type ImageFacts, readImage } from '../web/readImage.ts';

/**
 * The keys are the extensions that readImage reports, so a new image format needs an entry here.
 */
const TYPES = { png: 'image/png', jpg: 'image/jpeg', webp: 'image/webp' } as const;

export function storeDenPicture(
  { files }: Database,
  ownerId: string,
  { extension }: Pick<ImageFacts, 'extension'>,
  bytes: Uint8Array,
): string {
  // The owner's id without hyphens, then 16 random bytes as 32 hex digits, so uploads with equal
  // names don't replace each other.
  const name = `${ownerId.replaceAll('-', '')}_${randomBytes(16).toString('hex')}.${extension}`;
  const url = `/api/uploads/${name}`;
  files.set(url, { bytes, type: TYPES[extension] });
  return url;
}

export const pictureHandlers = {
  async uploadDenPicture({ database, user, client, body }) {
    const { name, size, bytes } = await readUploadedFile(body);
    if (size > MAX_PICTURE_BYTES || !/\.(jpe?g|png|webp)$/i.test(name))
      throw new Refusal(400, 'Choose a JPEG, PNG or WebP image up to 100 MB.');
    // Format and extension come from the bytes: a PNG named photo.jpg is stored as .png and served
    // as image/png.
    const image = readImage(bytes);
    if (!image) throw new Refusal(400, "That file isn't an image.");
    if (hasTooManyPixels(image)) throw new Refusal(400, TOO_MANY_PIXELS);
    const url = storeDenPicture(database, user.id, image, bytes);
    const type = TYPES[image.extension];
    recordUpload(database, user, client, { path: url, name, type, bytes });
    return { url, name, type, size };
  },
} satisfies Partial<Handlers<typeof denEndpoints>>;
