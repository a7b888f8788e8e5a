import type { EmoteId } from '#contract/loungeHub.ts';

/** The home view's shortcut tiles, each with what the mascot does when the pointer reaches it. */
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

/** Why a shortcut cannot be used now; null when it can. */
export function shortcutDisabledReason(id: ShortcutId, available: Available): string | null {
  if (id === 'soundboard' && !available.inVoice) return 'Join a voice channel first';
  if (id === 'invite' && !available.hasServer) return 'Create or join a server first';
  return null;
}
