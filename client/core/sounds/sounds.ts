/*
 * Makes one play function for each entry of `SCORE`, except that a custom ringtone takes the place
 * of the synthesised `connect`.
 */
import { playSoundUrl, playTone } from './play.ts';
import { useRingtone } from './ringtone.ts';
import { SCORE } from './score.ts';

type SoundName = keyof typeof SCORE;

const synthesised = Object.fromEntries(
  Object.entries(SCORE).map(([name, notes]) => [name, () => void playTone(notes)]),
) as Record<SoundName, () => void>;

/** The interface sounds. Call one to play it. */
export const sounds: Readonly<Record<SoundName, () => void>> = {
  ...synthesised,
  // Must follow the spread to replace its entry. The ringtone is read at each call, so a change
  // applies immediately.
  connect: () => {
    const { dataUrl } = useRingtone.getState();
    if (dataUrl) void playSoundUrl(dataUrl);
    else synthesised.connect();
  },
};
