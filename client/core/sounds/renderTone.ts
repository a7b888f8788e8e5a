import type { ToneNote } from './score.ts';
import { SAMPLE_RATE, wavUrl } from './wavUrl.ts';

/** Used for silence, because an exponential curve never reaches 0. */
const INAUDIBLE = 0.0001;
const ATTACK_SECONDS = 0.012;
/** Time after the last note has faded, for the oscillator and for the whole clip. Without it, the end would click. */
const OSCILLATOR_TAIL_SECONDS = 0.04;
const CLIP_TAIL_SECONDS = 0.08;

const rendered = new Map<string, Promise<string | null>>();

/**
 * Returns the URL of a playable clip of these notes, or null if the platform can't create it. Each clip is created once.
 */
export function renderTone(notes: readonly ToneNote[], loudness = 1): Promise<string | null> {
  const key = JSON.stringify([loudness, notes]);
  const clip = rendered.get(key) ?? render(notes, loudness).catch(() => null);
  rendered.set(key, clip);
  return clip;
}

async function render(notes: readonly ToneNote[], loudness: number): Promise<string> {
  const seconds = Math.max(...notes.map(({ t, d }) => t + d)) + CLIP_TAIL_SECONDS;
  const context = new OfflineAudioContext(1, Math.ceil(seconds * SAMPLE_RATE), SAMPLE_RATE);
  for (const note of notes) addNote(context, note, loudness);
  const clip = await context.startRendering();
  return wavUrl(clip);
}

function addNote(
  context: OfflineAudioContext,
  { f, t, d, g = 0.34, type = 'triangle' }: ToneNote,
  loudness: number,
): void {
  const envelope = new GainNode(context);
  envelope.gain.setValueAtTime(INAUDIBLE, t);
  envelope.gain.exponentialRampToValueAtTime(Math.max(INAUDIBLE, g * loudness), t + ATTACK_SECONDS);
  envelope.gain.exponentialRampToValueAtTime(INAUDIBLE, t + d);

  const oscillator = new OscillatorNode(context, { type, frequency: f });
  oscillator.connect(envelope).connect(context.destination);
  oscillator.start(t);
  oscillator.stop(t + d + OSCILLATOR_TAIL_SECONDS);
}
