/*
 * Furnishes three dens: Maya's with a layout of its own, notes, tracks and likes, Theo's with the
 * showroom, and Kofi's with an older layout and loose photos. `createPins` does two jobs: it
 * returns the pins for a board and records in the den who took each photo and when. Picture bytes
 * come from `database.files`, so the files must be loaded before this runs.
 */
import { randomUUID } from 'node:crypto';
import type { DenLayout, PhotoPin } from '#contract/places/denLayout.ts';
import { DEN_PRESETS } from '#rules/den/presets.ts';
import type { Database } from '../../database.ts';
import { getDen } from '../../dens/den.ts';
import { storeDenPicture } from '../../dens/pictures.ts';
import { getAccountByName } from '../../people/directory.ts';
import { createMayasDen } from './mayasDen.ts';
import { showroom } from './showroom.ts';

/**
 * `file` is turned into an address by `fileUrl`, and an empty caption is stored as null.
 */
type Photo = readonly [by: string, file: string, caption: string];

const MAYAS_PHOTOS: readonly Photo[] = [
  ['ines', 'reading-corner.webp', 'The corner, finished'],
  ['kofi', 'soup.webp', 'Soup night'],
  ['theo', 'lake.webp', 'The lake, minus one shoe'],
  ['maya', 'melon-hat.jpg', ''],
  ['sam', 'lamp.webp', 'It stays on'],
];

const KOFIS_PHOTOS: readonly Photo[] = [
  ['kofi', 'soup.webp', 'Before the onions'],
  ['noor', 'event-soup.webp', 'After the onions'],
  ['maya', 'lake.webp', ''],
];

/** Newest first. */
const NOTES: readonly (readonly [by: string, text: string, gift: string | null])[] = [
  ['sam', 'The window seat is mine now. Sorry.', '☕'],
  ['kofi', '', '🍪'],
  ['ines', 'Button has chosen the cat bed. He is a dog.', '🧸'],
  ['theo', 'I have measured the shelf. It is level. I am proud.', '⭐'],
  ['noor', 'Beat everyone at the game table. Leaving quietly.', null],
];

/**
 * A den that was saved before photo boards were furniture. Clients show its photos on a board that
 * isn't part of the layout.
 */
function oldDen(): DenLayout {
  // Taking the flag out of `rest` leaves it absent from the layout, rather than set to false.
  const { photoBoardInitialized, items, ...rest } = DEN_PRESETS.rainyCabin.data;
  return { ...rest, items: items.filter(({ type }) => type !== 'photoBoard') };
}

export function furnishDens(database: Database, fileUrl: (file: string) => string) {
  // Nothing is written back after the changes below, so they count on `getDen` returning the
  // stored den itself.
  const home = (userName: string) => getDen(database, getAccountByName(database, userName).id);
  const createPins = (userName: string, photos: readonly Photo[]): readonly PhotoPin[] =>
    photos.map(([by, file, caption], index) => {
      // Photos are listed from oldest to newest, a day apart: of five, the first was taken 5 days
      // ago and the last 1 day ago.
      const takenAt = new Date(Date.now() - (photos.length - index) * 86_400_000).toISOString();
      const imageUrl = fileUrl(file);
      // The address is the key, so a file can have only one photographer per den. Different dens
      // can credit different people, as with `lake.webp`.
      home(userName).photographers.set(imageUrl, { authorId: getAccountByName(database, by).id, takenAt });
      return { imageUrl, caption: caption || null };
    });

  const { id: mayaId } = getAccountByName(database, 'maya');
  // The order matters: `createMayasDen` uses the first two for the frames and the third for the
  // poster.
  const frames = ['lake.webp', 'lamp.webp', 'banner-harbor.webp'].map(file => {
    const bytes = database.files.get(fileUrl(file))?.bytes ?? new Uint8Array();
    return storeDenPicture(database, mayaId, { extension: 'webp' }, bytes);
  });
  const maya = home('maya');
  maya.layout = createMayasDen(frames, createPins('maya', MAYAS_PHOTOS));
  maya.notes = NOTES.map(([by, text, gift]) => {
    const authorId = getAccountByName(database, by).id;
    return { id: randomUUID(), authorId, text, gift };
  });
  maya.tracks = ['The Second Anchor', 'Ten Past Two', 'Kettle, Slowly'].map(title => ({
    title,
    url: fileUrl('second-anchor.m4a'),
  }));
  for (const name of ['sam', 'theo', 'kofi', 'noor', 'ines'])
    maya.likedBy.add(getAccountByName(database, name).id);
  maya.visits = 41;

  home('theo').layout = showroom;
  const kofi = home('kofi');
  kofi.layout = oldDen();
  // The layout from `oldDen` has no board to hold pins, so the photos are kept beside it.
  kofi.loosePins = createPins('kofi', KOFIS_PHOTOS);
  kofi.visits = 7;
}
