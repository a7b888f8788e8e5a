/*
 * Lets people who may enter a den read its guestbook, add notes and remove them. Each handler gets
 * the den through getDenFor first, and the two that change the notes replace the whole array and
 * then tell the den's room to load it again.
 */
import { randomUUID } from 'node:crypto';
import type { denEndpoints } from '#contract/places/dens.ts';
import { oneOf, orNull, record, text } from '#rules/checks.ts';
import { GUESTBOOK_GIFTS, GUESTBOOK_NOTE_MAX } from '#rules/den/guestbook.ts';
import { Refusal } from '../checks.ts';
import { getAccount } from '../people/directory.ts';
import type { Handlers } from '../web/handlers.ts';
import { getDenFor } from './den.ts';

export const guestbookHandlers = {
  denNotes({ database, user, path: { ownerId } }) {
    // Takes authorId out of each note and sends the author's current name and a mine flag in its
    // place.
    const notes = getDenFor(database, user, ownerId).notes.map(({ authorId, ...note }) => ({
      ...note,
      authorName: getAccount(database, authorId).profile.displayName,
      mine: authorId === user.id,
    }));
    return { notes, canModerate: ownerId === user.id };
  },

  addDenNote({ database, user, path: { ownerId }, body }) {
    const den = getDenFor(database, user, ownerId);
    const note = body(record({ text: text(GUESTBOOK_NOTE_MAX), gift: orNull(oneOf(...GUESTBOOK_GIFTS)) }));
    // A note of spaces alone counts as empty, but a gift without words is accepted.
    if (!note.text.trim() && !note.gift) throw new Refusal(400, 'Write something or choose a gift first.');
    // Putting the new note in front keeps the list newest first without sorting.
    den.notes = [{ id: randomUUID(), authorId: user.id, ...note }, ...den.notes];
    database.lounge.sendToRoom(ownerId, 'NotesChanged');
  },

  deleteDenNote({ database, user, path: { ownerId, noteId } }) {
    const den = getDenFor(database, user, ownerId);
    const note = den.notes.find(({ id }) => id === noteId);
    if (!note) throw new Refusal(404, 'That note has been deleted.');
    // The author may remove a note, and so may the den's owner, which matches the canModerate flag
    // from denNotes.
    if (note.authorId !== user.id && ownerId !== user.id)
      throw new Refusal(403, 'You can only remove your own notes.');
    den.notes = den.notes.filter(one => one !== note);
    database.lounge.sendToRoom(ownerId, 'NotesChanged');
  },
} satisfies Partial<Handlers<typeof denEndpoints>>;
