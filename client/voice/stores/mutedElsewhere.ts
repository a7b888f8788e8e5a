import { readStored, writeStored } from '#core/storage.ts';

const KEY = 'quorvel.mutedInTalk';

/** Tells this browser's other windows whether the user is muted in the talk that goes on here. */
export const tellMuted = (muted: boolean): void => writeStored(KEY, String(muted));

/** Whether the user is muted in the talk that this window takes over from another one. */
export const isMutedElsewhere = (): boolean => readStored(KEY) === 'true';
