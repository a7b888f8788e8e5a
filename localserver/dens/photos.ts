/*
 * Keeps the photos of a den, which sit either on boards in the layout or in loosePins while there
 * is no board. Pins carry no author, so den.photographers holds it under the image's address, and
 * getDenPhotoList joins the two. Adding and changing both store the layout through changeLayout
 * and then send MemoriesChanged to the den's room.
 */
import type { PhotoPin } from '#contract/places/denLayout.ts';
import type { denEndpoints } from '#contract/places/dens.ts';
import type { RoomPhoto } from '#contract/places/rooms.ts';
import { record, text } from '#rules/checks.ts';
import { changePins, getPhotoPins, hasPhotoBoard, pinPhoto } from '#rules/den/photoBoards.ts';
import {
  hasTooManyPixels,
  MAX_CAPTION_LENGTH,
  PIN_IMAGE_PATTERN,
  TOO_MANY_PIXELS,
} from '#rules/den/pictures.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import type { Handlers } from '../web/handlers.ts';
import { readImage } from '../web/readImage.ts';
import { changeLayout } from './changeLayout.ts';
import { getDen, getDenFor } from './den.ts';
import type { StoredDen } from './stored.ts';

/** All photos of a den, including those that aren't on a board yet. */
const getAllPins = ({ layout, loosePins }: StoredDen): readonly PhotoPin[] => [
  ...getPhotoPins(layout),
  ...loosePins,
];

/** The id of a photo is its file name without the extension. */
const getPhotoId = ({ imageUrl }: PhotoPin) => imageUrl.replace(/^.*\/|\.\w+$/g, '');

/**
 * Builds the list from the pins, so a record in photographers whose photo is gone doesn't show up.
 * Photos on boards come first, then the loose ones.
 */
export function getDenPhotoList(database: Database, ownerId: string): readonly RoomPhoto[] {
  const den = getDen(database, ownerId);
  return getAllPins(den).map(pin => {
    // A photo without a record counts as the owner's and gets an empty date.
    const { authorId, takenAt } = den.photographers.get(pin.imageUrl) ?? { authorId: ownerId, takenAt: '' };
    const { displayName: authorName } = getAccount(database, authorId).profile;
    const { imageUrl, caption } = pin;
    return { id: getPhotoId(pin), authorId, authorName, imageUrl, text: caption ?? '', createdAt: takenAt };
  });
}

/** Records this person as the author of all photos in a den that don't have an author yet. */
export function savePhotographer(den: StoredDen, authorId: string) {
  for (const { imageUrl } of getAllPins(den)) {
    // The first record stays, so pinning the same image again changes neither its author nor its
    // date.
    if (!den.photographers.has(imageUrl))
      den.photographers.set(imageUrl, { authorId, takenAt: new Date().toISOString() });
  }
}

/** Adds someone's photo to a den. It must have been uploaded to this server. */
export function addPhoto(database: Database, user: Account, ownerId: string, pin: PhotoPin) {
  const den = getDenFor(database, user, ownerId);
  const file = database.files.get(pin.imageUrl);
  // Stays undefined when no file is stored under this address, so the next line refuses unknown
  // addresses as well as files that aren't images.
  const image = file && readImage(file.bytes);
  if (!PIN_IMAGE_PATTERN.test(pin.imageUrl) || !image) throw new Refusal(400, 'Upload the photo first.');
  if (hasTooManyPixels(image)) throw new Refusal(400, TOO_MANY_PIXELS);
  // Gives the layout with the photo on it, or nothing if no board can take it. The next checks
  // tell apart why: boards exist but are full, the den had its first board and has none now, or it
  // never had one. Only in the last case does the photo wait in loosePins.
  const pinned = pinPhoto(den.layout, pin);
  if (!pinned && hasPhotoBoard(den.layout))
    throw new Refusal(409, 'Every photo board here is full. A photo has to be removed first.');
  if (!pinned && den.layout.photoBoardInitialized) throw new Refusal(409, 'There is no photo board here.');
  if (!pinned) den.loosePins = [...den.loosePins, pin];
  // For a loose photo the layout is passed on unchanged.
  changeLayout(database, ownerId, pinned ?? den.layout);
  // Comes after the photo has been placed, because it looks for photos without an author among the
  // den's pins.
  savePhotographer(den, user.id);
  database.lounge.sendToRoom(ownerId, 'MemoriesChanged');
}

type PhotoCall = {
  readonly database: Database;
  readonly user: Account;
  readonly path: { readonly ownerId: string; readonly photoId: string };
};

/**
 * Changes or removes a photo, whether or not it is on a board yet. Only its author can do this, and the den's
 * owner if `allowOwner` is set.
 */
function changePhoto(
  { database, user, path: { ownerId, photoId } }: PhotoCall,
  allowOwner: boolean,
  change: (pin: PhotoPin) => readonly PhotoPin[],
) {
  const den = getDenFor(database, user, ownerId);
  // The id of '/api/uploads/ab_12.png' is 'ab_12'. Searching the joined list gives the author too,
  // which the pins themselves lack.
  const photo = getDenPhotoList(database, ownerId).find(({ id }) => id === photoId);
  if (!photo) throw new Refusal(404, 'That photo has been removed.');
  if (photo.authorId !== user.id && !(allowOwner && ownerId === user.id))
    throw new Refusal(403, 'That is not your photo.');
  // Returns a list so that one function serves both uses: an empty list removes the pin, and a
  // list with one pin replaces it. Other pins pass through as they are.
  const changeIt = (pin: PhotoPin) => (getPhotoId(pin) === photoId ? change(pin) : [pin]);
  // Loose pins and boards are both gone through, since the id doesn't tell where the photo is.
  den.loosePins = den.loosePins.flatMap(changeIt);
  changeLayout(database, ownerId, changePins(den.layout, changeIt));
  database.lounge.sendToRoom(ownerId, 'MemoriesChanged');
}

const caption = text(MAX_CAPTION_LENGTH);

export const photoHandlers = {
  denPhotos({ database, user, path: { ownerId } }) {
    // Called for its check of the user; the list below is read without one.
    getDenFor(database, user, ownerId);
    return { photos: getDenPhotoList(database, ownerId), canModerate: ownerId === user.id };
  },

  addDenPhoto({ database, user, path, body }) {
    addPhoto(database, user, path.ownerId, body(record({ imageUrl: text(), caption })));
  },

  updateDenPhoto(call) {
    const words = call.body(record({ caption })).caption;
    // The owner may delete a visitor's photo but not put other words under it, hence false here
    // and true for deleting.
    changePhoto(call, false, pin => [{ ...pin, caption: words }]);
  },

  deleteDenPhoto: call => changePhoto(call, true, () => []),
} satisfies Partial<Handlers<typeof denEndpoints>>;
