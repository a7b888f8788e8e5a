/*
 * Serves a den's layout and saves the owner's changes to it. Saving also moves waiting photos onto
 * boards that the new layout offers, so the layout returned can differ from the one sent.
 */
import type { DenLayout } from '#contract/places/denLayout.ts';
import type { denEndpoints } from '#contract/places/dens.ts';
import type { Check } from '#rules/checks.ts';
import { pinPhoto } from '#rules/den/photoBoards.ts';
import { isValidDen } from '#rules/den/validateDen.ts';
import { Refusal } from '../checks.ts';
import type { Handlers } from '../web/handlers.ts';
import { changeLayout } from './changeLayout.ts';
import { getDen, getDenFor } from './den.ts';
import { getDenPhotoList, savePhotographer } from './photos.ts';

/**
 * Throws its own refusal, so an invalid layout stops saveDen before anything has changed.
 */
const layoutCheck: Check<DenLayout> = value => {
  if (!isValidDen(value)) throw new Refusal(400, 'Some items are outside the room or not allowed.');
  return value;
};

export const layoutHandlers = {
  den: ({ database, user, path }) => getDenFor(database, user, path.ownerId).layout,

  saveDen({ database, user, body }) {
    let layout = body(layoutCheck);
    const isPlaying = database.lounge.rooms.get(user.id)?.tables.some(({ status }) => status === 'playing');
    if (isPlaying) throw new Refusal(409, 'Room changes can’t be saved while a game is being played.');

    const den = getDen(database, user.id);
    // The list is built anew at each call, so it is compared as JSON text and not by identity.
    const photosBefore = JSON.stringify(getDenPhotoList(database, user.id));
    // Each pin is tried on the layout that already holds the pins before it, so two can't claim
    // the same free spot. Pins that find no place stay loose.
    den.loosePins = den.loosePins.filter(pin => {
      const pinned = pinPhoto(layout, pin);
      layout = pinned ?? layout;
      return !pinned;
    });
    changeLayout(database, user.id, layout);
    // Photos that are new in this layout get the owner as their author; known ones keep theirs.
    savePhotographer(den, user.id);
    user.redecoratedAt = new Date().toISOString();
    if (JSON.stringify(getDenPhotoList(database, user.id)) !== photosBefore)
      database.lounge.sendToRoom(user.id, 'MemoriesChanged');
    return layout;
  },
} satisfies Partial<Handlers<typeof denEndpoints>>;
