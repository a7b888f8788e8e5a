import type { KeybindActionId } from '../settings/keybinds.ts';

/** Runs the actions of the keyboard shortcuts in a voice channel or call. */
export type VoiceControls = Readonly<Record<KeybindActionId, () => void>> & {
  /** True if the action would turn on a microphone, a camera or a shared screen. */
  readonly isOpening: (id: KeybindActionId) => boolean;
};

/**
 * The functions of the voice code that the core uses. The core can't import screens, so the voice code registers itself
 * here when it loads. Until then, the user is in no voice channel or call.
 */
type VoiceSide = {
  /** The voice channel that the user has joined on this device. */
  readonly joinedChannelId: () => string | null;
  /** The controls of the joined voice channel. Null if there is none, or if a call covers it. */
  readonly channelControls: () => VoiceControls | null;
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
