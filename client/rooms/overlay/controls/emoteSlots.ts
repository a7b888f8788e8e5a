import { loadEmoteWheel } from '#characters/emoteWheel.ts';
import { EMOTES } from '#rules/appearance/emotes.ts';

/** Returns the emotes that the user has assigned to the number keys. */
export const getEmoteSlots = () =>
  loadEmoteWheel().flatMap((id, index) => {
    const emote = EMOTES.find(known => known.id === id);
    return emote ? [{ ...emote, key: String(index + 1) }] : [];
  });
