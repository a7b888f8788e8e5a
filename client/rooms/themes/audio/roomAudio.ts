/*
 * Plays the background loop and short sounds of one 3D room through a single audio context.
 * Sources lead into one master gain, so switching the sound off means fading that gain. Footsteps
 * and the campfire loop are fetched in the background and stay silent until decoded, while knocks,
 * notes and the hum of other rooms are computed. The context may start suspended, so presses, keys
 * and the page becoming visible try to resume it. After `dispose` the returned methods play
 * nothing.
 */
import type { RoomTheme } from '#contract/places/servers.ts';
import { ignoreFailure, withTimeout } from '#core/async.ts';
import { followOutputDevice, getGraphOutput } from '#voice/playback/outputDevice.ts';
import { createSoundEffects, getCue, lowPass, makeNoise, type Thump } from './soundEffects.ts';

const LOAD_MS = 60_000;
/**
 * Used both as the starting gain and as the level that `setEnabled(true)` fades back to.
 */
const MASTER_LEVEL = 0.34;
/**
 * Numbers in the file names of the recordings, such as `soft-1` to `soft-4`. `step` goes through
 * them in this order.
 */
const TAKES = [1, 2, 3, 4];
/** Distance in metres at which the fire has its minimum volume. */
const FIRE_REACH = 42;
const RETRY = 'Close and reopen the room to retry; voice is still connected.';

/**
 * Low-pass cutoff in hertz and gain for each floor, so the soft floor sounds duller and quieter.
 * The keys are also the first part of the file names.
 */
const FOOTSTEPS = {
  soft: { cutoff: 1400, level: 1.2 },
  hard: { cutoff: 2800, level: 1.8 },
} as const;
const SIT: Thump = { frequency: 72, seconds: 0.24, level: 0.12, noise: 0.56 };
const STAND: Thump = { frequency: 110, seconds: 0.18, level: 0.09, noise: 0.78 };

/** The sounds of an open 3D room. They don't affect the voice call. */
export type RoomAudio = {
  /** Call this when the user presses something, because browsers don't play sound before the first press. */
  resume(): void;
  setEnabled(on: boolean): void;
  /** Plays one footstep on a soft or hard floor. */
  step(intensity?: number, soft?: boolean): void;
  sit(): void;
  stand(): void;
  /**
   * Plays the sound of a table game: `move`, `capture`, `start`, `win` or `lose`. Any other text
   * plays the sound for a draw.
   */
  table(kind: string): void;
  /** Sets the distance between the listener and the campfire, in metres. */
  fireDistance(metres: number): void;
  dispose(): void;
};

const nothing = () => undefined;
const SILENCE: RoomAudio = {
  resume: nothing,
  setEnabled: nothing,
  step: nothing,
  sit: nothing,
  stand: nothing,
  table: nothing,
  fireDistance: nothing,
  dispose: nothing,
};

/**
 * Creates the sounds of a room, which stay silent if the browser has no audio. `onError` receives a message for the user.
 */
export function createRoomAudio(theme: RoomTheme, onError: (text: string) => void): RoomAudio {
  if (typeof AudioContext === 'undefined') return SILENCE;
  const context = new AudioContext();
  const master = context.createGain();
  master.gain.value = MASTER_LEVEL;
  master.connect(getGraphOutput(context));
  const leaveDevice = followOutputDevice(context);
  // The knocks and the hum share this buffer, because several source nodes can read one buffer at
  // the same time.
  const noise = makeNoise(context);
  const effects = createSoundEffects(context, master, noise);
  // Keeps only the looping sources, which don't end by themselves, so that `dispose` can stop
  // them.
  const loops: AudioBufferSourceNode[] = [];
  const footsteps: Record<keyof typeof FOOTSTEPS, readonly AudioBuffer[]> = { soft: [], hard: [] };
  const listening = new AbortController();
  let isEnabled = true;
  let isDisposed = false;
  let steps = 0;
  // Stays null outside the campfire theme, which turns `fireDistance` into a no-op there.
  let fire: GainNode | null = null;

  // Short sounds check this first. The clock of a suspended context stands still, so sounds
  // started then would pile up and play together on resuming.
  const isPlaying = () => isEnabled && !isDisposed && context.state === 'running';

  async function load(file: string, what: string): Promise<AudioBuffer> {
    const answer = await withTimeout(LOAD_MS, fetch(`./lounge/audio/${file}.ogg`));
    // `fetch` also resolves for answers such as 404, so the status has to be turned into an error
    // here.
    if (!answer.ok) throw new Error(`${what} audio failed (${answer.status})`);
    return context.decodeAudioData(await answer.arrayBuffer());
  }
  async function loadFootsteps(kind: keyof typeof FOOTSTEPS): Promise<void> {
    // One failed take rejects the whole set, and that floor then keeps its empty list and stays
    // silent. The other floor is not affected.
    const samples = await Promise.all(TAKES.map(take => load(`${kind}-${take}`, 'Footstep')));
    if (!isDisposed) footsteps[kind] = samples;
  }
  function loop(buffer: AudioBuffer, output: AudioNode, offset = 0): void {
    const source = context.createBufferSource();
    source.buffer = buffer;
    source.loop = true;
    source.connect(output);
    source.start(0, offset);
    loops.push(source);
  }
  async function burn(output: AudioNode): Promise<void> {
    const crackle = await load('fire-loop', 'Fire');
    // The random offset starts the fire at a different point each time. If the room was disposed
    // during the download, a loop started now would be missed by `dispose`.
    if (!isDisposed) loop(crackle, output, Math.random() * crackle.duration);
  }
  /** Shows one notice if any of the files fail to load, however many are missing. */
  async function showIfMissing(loading: readonly Promise<void>[], what: string): Promise<void> {
    const loads = await Promise.allSettled(loading);
    if (!isDisposed && loads.some(({ status }) => status === 'rejected'))
      onError(`${what} audio could not load. ${RETRY}`);
  }

  void showIfMissing([loadFootsteps('soft'), loadFootsteps('hard')], 'Footstep');
  if (theme === 'Campfire') {
    // The gain exists before the recording has loaded, so `fireDistance` can already set the level
    // while the download runs.
    fire = context.createGain();
    fire.gain.value = 0.2;
    fire.connect(lowPass(context, 3200, 0.5)).connect(master);
    void showIfMissing([burn(fire)], 'Campfire');
  } else {
    // Other themes get a quiet hum made from the shared noise, with little left above 220 Hz. It
    // needs no download.
    const tone = lowPass(context, 220);
    const gain = context.createGain();
    gain.gain.value = 0.025;
    tone.connect(gain).connect(master);
    loop(noise, tone);
  }

  function resume(): void {
    if (isEnabled && !isDisposed && context.state === 'suspended')
      void ignoreFailure(context.resume(), 'the next touch of the page tries again');
  }
  const { signal } = listening;
  addEventListener('pointerdown', resume, { signal });
  addEventListener('keydown', resume, { signal });
  document.addEventListener(
    'visibilitychange',
    () => {
      if (document.hidden) void ignoreFailure(context.suspend(), 'a hidden room may go on sounding');
      else resume();
    },
    { signal },
  );

  return {
    resume,
    setEnabled(on) {
      // The flag blocks new short sounds at once, while loops already running fade out through the
      // master gain. With a time constant of 0.08 seconds, about 63% of the change is done after
      // that time.
      isEnabled = on;
      if (isDisposed) return;
      master.gain.cancelScheduledValues(context.currentTime);
      master.gain.setTargetAtTime(on ? MASTER_LEVEL : 0, context.currentTime, 0.08);
      if (on) resume();
    },
    step(intensity = 1, soft = false) {
      const kind = soft ? 'soft' : 'hard';
      const samples = footsteps[kind];
      // Until the takes have loaded the list is empty, so the index is NaN, `sample` is undefined
      // and the step is skipped. With four takes, successive steps play takes 1, 2, 3, 4 and then
      // 1 again.
      const sample = samples[steps % samples.length];
      if (!isPlaying() || !sample) return;
      steps += 1;
      const source = context.createBufferSource();
      source.buffer = sample;
      // A rate between 0.96 and 1.04 shifts pitch and speed slightly, so repeated takes don't
      // sound identical.
      source.playbackRate.value = 0.96 + Math.random() * 0.08;
      const filter = lowPass(context, FOOTSTEPS[kind].cutoff);
      const gain = context.createGain();
      gain.gain.value = FOOTSTEPS[kind].level * intensity;
      source.connect(filter).connect(gain).connect(master);
      source.onended = () => {
        for (const node of [source, filter, gain]) node.disconnect();
      };
      source.start();
    },
    sit() {
      if (isPlaying()) effects.thump(SIT);
    },
    stand() {
      if (isPlaying()) effects.thump(STAND);
    },
    table(kind) {
      if (!isPlaying()) return;
      const { thump, tones = [] } = getCue(kind);
      if (thump) effects.thump(thump);
      for (const tone of tones) effects.tone(tone);
    },
    fireDistance(metres) {
      if (!fire || isDisposed) return;
      // At 0 metres the level is 0.05 + 1.6 = 1.65, at 21 metres about 0.54, and from 42 metres on
      // 0.05. Without `Math.max`, a greater distance would raise a negative number to the power
      // 1.7, which gives NaN.
      const level = 0.05 + Math.max(0, 1 - metres / FIRE_REACH) ** 1.7 * 1.6;
      fire.gain.setTargetAtTime(level, context.currentTime, 0.15);
    },
    dispose() {
      if (isDisposed) return;
      // From here on, downloads that finish late neither start a loop nor call `onError`.
      isDisposed = true;
      listening.abort();
      leaveDevice();
      for (const source of loops) source.stop();
      void ignoreFailure(context.close(), 'a room that has gone is silent either way');
    },
  };
}
