import { denEndpoints } from '#contract/places/dens.ts';
import { roomEndpoints } from '#contract/places/rooms.ts';
import { makeApi } from '#core/requests/makeApi.ts';
import { makeOnce } from '#core/requests/makeOnce.ts';

const calls = makeApi({ ...denEndpoints, memories: roomEndpoints.memories });

export const denApi = {
  ...calls,
  addDenNote: makeOnce((ownerId: string, text: string, gift: string | null) => ({
    list: async () => (await calls.denNotes(ownerId)).notes,
    isCreatedItem: note => note.mine && note.text.trim() === text.trim() && note.gift === gift,
    send: () => calls.addDenNote(ownerId, text, gift),
  })),
};
