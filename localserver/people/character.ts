import type { characterEndpoints } from '#contract/people/character.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import type { Handlers } from '../web/handlers.ts';

export const characterHandlers = {
  character: ({ user }) => user.character,

  saveCharacter({ house, user, body }) {
    user.character = body(normalizeAppearance);
    house.hub.tellEveryone('CharacterChanged', user.id);
    return user.character;
  },
} satisfies Handlers<typeof characterEndpoints>;
