import { create } from 'zustand';
import { anyText, record, validOr } from '#rules/checks.ts';
import { readStoredJson, writeStored } from '../storage/storage.ts';

const RINGTONE_KEY = 'quorvel.ringtone';

export const MAX_RINGTONE_BYTES = 1_048_576;

type Ringtone = {
  /** The sound file as a data URL. Null for the app's own sound. */
  readonly dataUrl: string | null;
  readonly name: string | null;
};

type RingtoneActions = {
  readonly set: (dataUrl: string, name: string) => void;
  readonly reset: () => void;
};

const NONE: Ringtone = { dataUrl: null, name: null };

const storedRingtone = record<Ringtone>({
  dataUrl: anyText,
  name: value => validOr(anyText, value, 'Custom ringtone'),
});

function loadRingtone(): Ringtone {
  const stored = validOr(storedRingtone, readStoredJson(RINGTONE_KEY), NONE);
  return stored.dataUrl ? stored : NONE;
}

/** The user's own sound for connecting to a call or a voice channel. */
export const useRingtone = create<Ringtone & RingtoneActions>()(set => ({
  ...loadRingtone(),
  set: (dataUrl, name) => {
    writeStored(RINGTONE_KEY, JSON.stringify({ dataUrl, name }));
    set({ dataUrl, name });
  },
  reset: () => {
    writeStored(RINGTONE_KEY, null);
    set(NONE);
  },
}));
