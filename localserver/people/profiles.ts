/*
 * Serves what people add to their profiles: extras such as a mood, and notes from friends. Extras
 * and notes are both stored on the profile owner's account. The owner alone edits the extras,
 * while friends add notes, and a note can be removed by the owner or its author.
 */
import { randomUUID } from 'node:crypto';
import type { profileEndpoints } from '#contract/people/profiles.ts';
import { filled, oneOf, orNull, record, text } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import type { Handlers } from '../web/handlers.ts';
import { getAccount } from './directory.ts';

export const profileHandlers = {
  friendsNow: ({ database, user }) =>
    [user.id, ...user.friends].map(userId => {
      const { mood, nowType, nowText } = getAccount(database, userId).extras;
      return { userId, mood, nowType, nowText };
    }),

  profileExtras({ database, user, path }) {
    const owner = getAccount(database, path.userId);
    const isOwn = owner.id === user.id;
    // `canNote` follows the same rule as `addProfileNote`. `canModerate` covers only the owner,
    // though authors may still delete their own notes.
    return {
      ...owner.extras,
      notes: owner.notes,
      canNote: !isOwn && owner.friends.has(user.id),
      canModerate: isOwn,
    };
  },

  saveProfileExtras({ database, user, body }) {
    // Replaces all the extras at once, so clients must also send the fields that didn't change.
    // Null clears a field.
    user.extras = body(
      record({
        bannerPreset: orNull(text(32)),
        themeSongUrl: orNull(text(500)),
        themeSongTitle: orNull(text(80)),
        nowType: orNull(oneOf('reading', 'playing', 'watching', 'listening')),
        nowText: orNull(text(120)),
        mood: orNull(text(32)),
      }),
    );
    database.hub.sendToEveryone('DirectoryChanged');
  },

  addProfileNote({ database, user, path, body }) {
    const owner = getAccount(database, path.userId);
    if (!owner.friends.has(user.id)) throw new Refusal(403, 'Only friends can leave notes.');
    const color = oneOf('yellow', 'pink', 'mint', 'sky', 'peach');
    const note = body(record({ text: filled(140, 'Write something first.'), color }));
    const { id: authorId, profile } = user;
    owner.notes.push({ id: randomUUID(), ...note, authorId, authorName: profile.displayName });
  },

  deleteProfileNote({ database, user, path }) {
    const owner = getAccount(database, path.userId);
    // A missing note gives -1, and `notes[-1]` is undefined, so the check below stops it.
    // `splice(-1, 1)` would remove the last note instead.
    const index = owner.notes.findIndex(({ id }) => id === path.noteId);
    const note = owner.notes[index];
    if (!note) throw new Refusal(404, 'That note has been deleted.');
    if (owner.id !== user.id && note.authorId !== user.id)
      throw new Refusal(403, 'You can only remove your own notes.');
    owner.notes.splice(index, 1);
  },
} satisfies Handlers<typeof profileEndpoints>;
