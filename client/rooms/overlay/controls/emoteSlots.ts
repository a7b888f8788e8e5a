import { loadEmoteWheel } from '#characters/emoteWheel.ts';
import { EMOTES } from '#rules/appearance/emotes.ts';

/** The emotes on the number keys, as the user has chosen them. */
export const emoteSlots = () =>
  loadEmoteWheel().flatMap((id, index) => {
    const emote = EMOTES.find(known => known.id === id);
    return emote ? [{ ...emote, key: String(index + 1) }] : [];
  });
