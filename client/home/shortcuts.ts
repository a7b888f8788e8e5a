import type { EmoteId } from '#contract/loungeHub.ts';

/** The shortcuts of the home view, and the emote that the mascot plays when the pointer reaches each one. */
export const SHORTCUT_EMOTES = {
  den: 'wave',
  character: 'spin',
  appearance: 'cheer',
  settings: 'no',
  soundboard: 'dance',
  addFriend: 'wave',
  server: 'jump',
  bots: 'yes',
  whatsNew: 'cheer',
  invite: 'wave',
  notifications: 'yes',
  keybinds: 'crouch',
} as const satisfies Record<string, EmoteId>;

export type ShortcutId = keyof typeof SHORTCUT_EMOTES;

type Available = { readonly inVoice: boolean; readonly hasServer: boolean };

/** Returns the reason why a shortcut can't be used now, or null if it can. */
export function shortcutDisabledReason(id: ShortcutId, available: Available): string | null {
  if (id === 'soundboard' && !available.inVoice) return 'Join a voice channel first';
  if (id === 'invite' && !available.hasServer) return 'Create or join a server first';
  return null;
}
