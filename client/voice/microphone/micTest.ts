import { ignoreFailure } from '#core/async.ts';
import { getGraphOutput, setGraphOutputDevice } from '../playback/outputDevice.ts';
import { createLevelNode } from './levelMeter.ts';
import { closeMicrophone, openMicrophone } from './openMicrophone.ts';

/** A test of the microphone. Nobody else can hear it. */
export type MicTestSession = {
  /** Returns the current level, 0 to 1. */
  level(): number;
  /** Sets whether the user hears themselves. */
  playBack(on: boolean): void;
  stop(): void;
};

/** Rejects if there is no microphone. */
export async function openMicTest(): Promise<MicTestSession> {
  const stream = await openMicrophone();
  try {
    return listenTo(stream);
  } catch (error) {
    closeMicrophone(stream);
    throw error;
  }
}

function listenTo(stream: MediaStream): MicTestSession {
  const context = new AudioContext();
  void setGraphOutputDevice(context);
  const source = context.createMediaStreamSource(stream);
  const meter = createLevelNode(context);
  const gain = context.createGain();
  gain.gain.value = 0;
  source.connect(meter.node);
  source.connect(gain).connect(getGraphOutput(context));
  return {
    level: meter.level,
    playBack(on) {
      gain.gain.value = on ? 1 : 0;
    },
    stop() {
      closeMicrophone(stream);
      void ignoreFailure(context.close(), 'it is closed already');
    },
  };
}
