import { wait } from '#core/async.ts';
import { subscribeWake } from '#core/hub/chatHub.ts';
import { useSettings } from '#core/settings/settings.ts';
import { createLevelMeter, type LevelMeter } from './levelMeter.ts';
import { micGate, OPEN_GATE } from './micGate.ts';
import { closeMicrophone, micErrorText, openMicrophone } from './openMicrophone.ts';
import { startBackgroundInterval } from './startBackgroundInterval.ts';

/** The microphone of one talk. Its stream never changes, but its track does when the microphone is opened again. */
export type MicPipeline = {
  readonly stream: MediaStream;
  readonly track: MediaStreamTrack;
  /** If the microphone is missing, unmuting looks for one again. */
  setMuted(muted: boolean): void;
  /** Opens the microphone again, after another one was chosen or the device was lost. Returns true on success. */
  reacquire(): Promise<boolean>;
  close(): void;
};

type MicPipelineOptions = {
  /** The level, 0 to 1, below which nothing is sent. Checked continuously. */
  readonly threshold: () => number;
  readonly onTrack: (track: MediaStreamTrack, stream: MediaStream) => void;
  readonly onSpeaking: (speaking: boolean) => void;
  /**
   * Called with a text for the user if nobody can hear them, or if the microphone they chose could not be opened.
   * `isMissing` is false if the current microphone is still open.
   */
  readonly onLost: (text: string, isMissing: boolean) => void;
};

const CHECK_EVERY_MS = 30;
/** Anything louder counts as speaking. */
const SPEAKING_LEVEL = 0.17;
/** Delay before each attempt to reopen a lost microphone. */
const REACQUIRE_AFTER_MS = [0, 800, 2_500];
/** After a sleep, a device may take this long to show that it has gone silent. */
const WAKE_CHECK_MS = 1_500;
/** Headsets are silent for a moment when they switch modes. */
const SILENCED_FOR_MS = 1_500;
const SILENCED = 'Nobody can hear you. Your device has muted its microphone. Check for a mute key or switch.';

function tryMeter<Made>(make: () => Made): Made | null {
  try {
    return make();
  } catch {
    console.warn('[mic] No level meter; sending the microphone ungated');
    return null;
  }
}

/** Manages the microphone during a talk. Takes over the given stream, and closes it at the end. */
export function createMicPipeline(opened: MediaStream, options: MicPipelineOptions): MicPipeline {
  const [first] = opened.getAudioTracks();
  if (!first) throw new Error('There is no microphone in this stream.');
  const stream = new MediaStream();
  let meter: LevelMeter | null = tryMeter(createLevelMeter);
  let track = first;
  /** True if nobody can hear the user because the device was lost or the system keeps it silent. */
  let isMissing = false;
  let gate = OPEN_GATE;
  let isMuted = false;
  let isSpeaking = false;
  let isClosed = false;
  let isReacquiring = false;
  let wakeCheck: ReturnType<typeof setTimeout> | undefined;
  let silenceCheck: ReturnType<typeof setTimeout> | undefined;

  const applySending = () => {
    track.enabled = !isMuted && gate.open;
  };

  /**
   * Tells the user if the system or a headset has muted the microphone, because the page's own button doesn't show that.
   */
  function checkForSilence() {
    clearTimeout(silenceCheck);
    silenceCheck = setTimeout(() => {
      if (track.muted && !isMuted && !isMissing && !document.hidden) options.onLost(SILENCED, false);
    }, SILENCED_FOR_MS);
  }

  function release() {
    clearTimeout(silenceCheck);
    track.removeEventListener('mute', checkForSilence);
    track.removeEventListener('ended', onLostTrack);
    track.stop();
    stream.removeTrack(track);
  }

  function attach(next: MediaStreamTrack) {
    track = next;
    track.addEventListener('ended', onLostTrack);
    track.addEventListener('mute', checkForSilence);
    checkForSilence();
    stream.addTrack(track);
    const measured = meter;
    if (measured && !tryMeter(() => [measured.listen(next)])) {
      measured.close();
      meter = null;
    }
    applySending();
  }

  function replace(next: MediaStreamTrack) {
    release();
    attach(next);
    options.onTrack(track, stream);
  }

  function setSpeaking(speaking: boolean) {
    if (speaking === isSpeaking) return;
    isSpeaking = speaking;
    options.onSpeaking(speaking);
  }

  function checkLevel() {
    const level = meter?.level() ?? null;
    gate = micGate(gate, level, options.threshold(), performance.now());
    applySending();
    // Nobody hears what the gate blocks, no matter how loud it is.
    setSpeaking(track.enabled && (level ?? 0) > SPEAKING_LEVEL);
  }

  /** Opens the microphone. Opens it again if the user has changed its settings in the meantime. */
  async function openChosenMicrophone(): Promise<MediaStream> {
    const { inputDeviceId, noiseSuppression } = useSettings.getState();
    const found = await openMicrophone();
    const now = useSettings.getState();
    const isWanted = now.inputDeviceId === inputDeviceId && now.noiseSuppression === noiseSuppression;
    if (isClosed || isWanted) return found;
    closeMicrophone(found);
    return openChosenMicrophone();
  }

  async function reopen(): Promise<boolean> {
    let failure: unknown;
    for (const pause of REACQUIRE_AFTER_MS) {
      if (pause) await wait(pause);
      if (isClosed) return false;
      try {
        const found = await openChosenMicrophone();
        const [next] = found.getAudioTracks();
        if (isClosed || !next) {
          closeMicrophone(found);
          return false;
        }
        // The microphone was unplugged again while opening, so no event will follow.
        if (next.readyState === 'ended') throw new DOMException('', 'AbortError');
        replace(next);
        isMissing = false;
        return true;
      } catch (error) {
        failure = error;
      }
    }
    if (isClosed) return false;
    isMissing ||= track.muted;
    options.onLost(micErrorText(failure), isMissing);
    return false;
  }

  async function reacquire(): Promise<boolean> {
    if (isClosed || isReacquiring) return false;
    isReacquiring = true;
    try {
      return await reopen();
    } finally {
      isReacquiring = false;
    }
  }

  function onLostTrack() {
    if (!isMissing) {
      isMissing = true;
      const silence = meter?.silence();
      // Without a track, the others would think that the connection is lost.
      if (silence) replace(silence);
    }
    void reacquire();
  }
  const hasEnded = () => isMissing || track.readyState === 'ended';
  const onDeviceChange = () => {
    if (hasEnded()) onLostTrack();
  };
  function onWake() {
    if (hasEnded()) return onLostTrack();
    clearTimeout(wakeCheck);
    wakeCheck = setTimeout(() => {
      // Some systems keep the track open but send silence.
      if (hasEnded()) onLostTrack();
      else if (track.muted && !document.hidden) void reacquire();
    }, WAKE_CHECK_MS);
  }

  attach(first);
  const stopChecking = startBackgroundInterval(CHECK_EVERY_MS, checkLevel);
  const stopWake = subscribeWake(onWake);
  navigator.mediaDevices.addEventListener('devicechange', onDeviceChange);
  // The microphone may have been unplugged while the call was ringing.
  if (hasEnded()) onLostTrack();

  return {
    stream,
    get track() {
      return track;
    },
    setMuted(muted) {
      isMuted = muted;
      applySending();
      if (muted) setSpeaking(false);
      else if (isMissing) onLostTrack();
      else checkForSilence();
    },
    reacquire,
    close() {
      if (isClosed) return;
      isClosed = true;
      stopChecking();
      clearTimeout(wakeCheck);
      stopWake();
      navigator.mediaDevices.removeEventListener('devicechange', onDeviceChange);
      release();
      meter?.close();
    },
  };
}
