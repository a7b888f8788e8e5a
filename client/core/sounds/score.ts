/** One note of a sound. Notes that overlap are mixed. */
export type ToneNote = {
  /** Frequency in Hz. */
  readonly f: number;
  /** Start, in seconds after the sound's start. */
  readonly t: number;
  /** Duration in seconds. */
  readonly d: number;
  /** Peak gain. Defaults to 0.34. */
  readonly g?: number;
  /** Waveform. Defaults to triangle. */
  readonly type?: 'sine' | 'triangle' | 'sawtooth';
};

/**
 * The notes of all interface sounds, including notifications. When something starts, its sound rises in pitch; when
 * it ends, its sound falls.
 */
export const SCORE = {
  connect: [
    { f: 523.25, t: 0, d: 0.12 },
    { f: 659.25, t: 0.09, d: 0.12 },
    { f: 783.99, t: 0.18, d: 0.26, g: 0.4 },
  ],
  click: [{ f: 1760, t: 0, d: 0.025, g: 0.12, type: 'sine' }],
  peerJoin: [
    { f: 587.33, t: 0, d: 0.13 },
    { f: 880, t: 0.1, d: 0.2, g: 0.38 },
  ],
  peerLeave: [
    { f: 587.33, t: 0, d: 0.13 },
    { f: 392, t: 0.1, d: 0.22, g: 0.38 },
  ],
  videoStart: [
    { f: 440, t: 0, d: 0.1 },
    { f: 587.33, t: 0.08, d: 0.12 },
    { f: 739.99, t: 0.16, d: 0.18, g: 0.36 },
  ],
  videoStop: [
    { f: 739.99, t: 0, d: 0.1 },
    { f: 493.88, t: 0.09, d: 0.2, g: 0.36 },
  ],
  screenShareStart: [
    { f: 523.25, t: 0, d: 0.1, type: 'sine' },
    { f: 698.46, t: 0.08, d: 0.1, type: 'sine' },
    { f: 1046.5, t: 0.16, d: 0.24, g: 0.42, type: 'sine' },
  ],
  screenShareStop: [
    { f: 1046.5, t: 0, d: 0.1, type: 'sine' },
    { f: 698.46, t: 0.09, d: 0.1, type: 'sine' },
    { f: 523.25, t: 0.18, d: 0.24, g: 0.4, type: 'sine' },
  ],
  message: [
    { f: 880, t: 0, d: 0.1, g: 0.3 },
    { f: 1174.66, t: 0.07, d: 0.16, g: 0.3 },
  ],
  notify: [
    { f: 659.25, t: 0, d: 0.12, g: 0.32 },
    { f: 987.77, t: 0.09, d: 0.18, g: 0.32 },
  ],
  mention: [
    { f: 784, t: 0, d: 0.11, g: 0.42 },
    { f: 1046.5, t: 0.09, d: 0.11, g: 0.42 },
    { f: 1318.5, t: 0.18, d: 0.24, g: 0.42 },
  ],
  buzz: [
    { f: 196, t: 0, d: 0.12, g: 0.5, type: 'sawtooth' },
    { f: 155.56, t: 0.15, d: 0.18, g: 0.5, type: 'sawtooth' },
  ],
  mute: [
    { f: 659.25, t: 0, d: 0.07, g: 0.4, type: 'sine' },
    { f: 440, t: 0.07, d: 0.12, g: 0.4, type: 'sine' },
  ],
  unmute: [
    { f: 440, t: 0, d: 0.07, g: 0.4, type: 'sine' },
    { f: 659.25, t: 0.07, d: 0.12, g: 0.4, type: 'sine' },
  ],
  deafen: [
    { f: 523.25, t: 0, d: 0.07, g: 0.4, type: 'sine' },
    { f: 349.23, t: 0.07, d: 0.14, g: 0.4, type: 'sine' },
  ],
  undeafen: [
    { f: 349.23, t: 0, d: 0.07, g: 0.4, type: 'sine' },
    { f: 523.25, t: 0.07, d: 0.14, g: 0.4, type: 'sine' },
  ],
  disconnect: [
    { f: 659.25, t: 0, d: 0.13 },
    { f: 523.25, t: 0.1, d: 0.13 },
    { f: 392, t: 0.2, d: 0.26, g: 0.4 },
  ],
} as const satisfies Readonly<Record<string, readonly ToneNote[]>>;

/** One ring of a direct call. */
export const RING: readonly ToneNote[] = [
  { f: 587.33, t: 0, d: 0.35, g: 0.3 },
  { f: 440, t: 0.42, d: 0.4, g: 0.3 },
];
