import type { EmoteId } from '#contract/loungeHub.ts';

/** What a character can do on command. A signature emote is stored as its position here, counted from 1. */
export const EMOTES = [
  { id: 'wave', emoji: '👋', label: 'Wave' },
  { id: 'yes', emoji: '🙂', label: 'Nod' },
  { id: 'no', emoji: '🙅', label: 'Shake head' },
  { id: 'jump', emoji: '🦘', label: 'Jump' },
  { id: 'crouch', emoji: '🧎', label: 'Crouch' },
  { id: 'cheer', emoji: '🙌', label: 'Cheer' },
  { id: 'dance', emoji: '💃', label: 'Dance' },
  { id: 'spin', emoji: '🌀', label: 'Spin' },
] as const satisfies readonly { readonly id: EmoteId; readonly emoji: string; readonly label: string }[];
