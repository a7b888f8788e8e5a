/*
 * Returns and saves a person's character. Saving stores the normalized form of the body before
 * clients are notified and `showCharacter` runs, and then answers with that stored form.
 */
import type { characterEndpoints } from '#contract/people/character.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import { showCharacter } from '../rooms/avatars.ts';
import type { Handlers } from '../web/handlers.ts';

export const characterHandlers = {
  character: ({ user }) => user.character,

  saveCharacter({ database, user, body }) {
    user.character = body(normalizeAppearance);
    database.hub.sendToEveryone('CharacterChanged', user.id);
    showCharacter(database, user.id);
    return user.character;
  },
} satisfies Handlers<typeof characterEndpoints>;
