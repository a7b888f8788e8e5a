const SOUND_NAMES = [
  'connect',
  'click',
  'peerJoin',
  'peerLeave',
  'videoStart',
  'videoStop',
  'screenShareStart',
  'screenShareStop',
  'message',
  'notify',
  'mention',
  'buzz',
  'mute',
  'unmute',
  'deafen',
  'undeafen',
  'disconnect',
] as const;

export type SoundName = (typeof SOUND_NAMES)[number];

/** Every sound still is silence: the tones are not composed yet. */
const play = (_name: SoundName): void => undefined;

/** The interface's sounds, each played by calling it. */
export const sounds = Object.fromEntries(SOUND_NAMES.map(name => [name, () => play(name)])) as Readonly<
  Record<SoundName, () => void>
>;
