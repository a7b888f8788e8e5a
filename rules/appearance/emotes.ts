import type { EmoteId } from '#contract/loungeHub.ts';
import { getEntries } from '../keys.ts';

type Emote = { readonly emoji: string; readonly label: string };

/** Things that a character can do on command. A signature emote is stored as its index here, counted from 1. */
export const EMOTES = getEntries<EmoteId, Emote>({
  wave: { emoji: '👋', label: 'Wave' },
  yes: { emoji: '🙂', label: 'Nod' },
  no: { emoji: '🙅', label: 'Shake head' },
  jump: { emoji: '🦘', label: 'Jump' },
  crouch: { emoji: '🧎', label: 'Crouch' },
  cheer: { emoji: '🙌', label: 'Cheer' },
  dance: { emoji: '💃', label: 'Dance' },
  spin: { emoji: '🌀', label: 'Spin' },
}).map(([id, emote]) => ({ id, ...emote }));
