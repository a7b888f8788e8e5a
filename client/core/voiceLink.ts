import type { KeybindActionId } from './settings/keybinds.ts';

/** Steers a voice channel or a call: what each action of the keyboard does there. */
export type VoiceControls = Readonly<Record<KeybindActionId, () => void>> & {
  /** Names the talk if the action would open a microphone, a camera or a screen there. */
  readonly opens: (id: KeybindActionId) => string | null;
};

/**
 * What the core needs of the voice side, which registers itself here when it loads: the core imports no screen.
 * Until then nobody is in a voice channel or a call.
 */
type VoiceSide = {
  /** The voice channel the user is in on this device. */
  readonly joinedChannelId: () => string | null;
  /** Of the joined voice channel; null while in none, or while a call covers it. */
  readonly channelControls: () => VoiceControls | null;
  /** Of the direct call; null unless one is active. */
  readonly callControls: () => VoiceControls | null;
};

let voiceSide: VoiceSide = {
  joinedChannelId: () => null,
  channelControls: () => null,
  callControls: () => null,
};

export function registerVoice(side: VoiceSide): void {
  voiceSide = side;
}

export const getVoice = (): VoiceSide => voiceSide;
