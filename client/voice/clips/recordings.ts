import { create } from 'zustand';
import { setPinnedVideoTracks } from '../stage/videoRetention.ts';
import { getWatchedScreens, type WatchedScreen } from '../stage/watching.ts';
import { followTalk, getTalk } from '../stores/talkOf.ts';
import { getScreenId, type TalkKind } from '../talk/talkState.ts';
import { type Clip, type RollingRecorder, startRollingRecorder } from './rollingRecorder.ts';

type Recording = {
  readonly stream: MediaStream;
  readonly recorder: RollingRecorder;
};

/**
 * Recordings of the last half minute of shared screens, by `getScreenId`. An entry is null while the screen's stream is
 * missing. A screen is recorded even while it isn't visible, until the user stops watching it.
 */
export const useRecordings = create<Readonly<Record<string, Recording | null>>>()(() => ({}));

function setRecordings(recordings: Readonly<Record<string, Recording | null>>) {
  useRecordings.setState(recordings, true);
  const tracks = Object.values(recordings).flatMap(recording => recording?.stream.getVideoTracks() ?? []);
  setPinnedVideoTracks(tracks, 'clips');
}

function stopRecording(screenId: string) {
  const { [screenId]: recording, ...others } = useRecordings.getState();
  recording?.recorder.stop();
  setRecordings(others);
}

function replaceRecording(screenId: string, stream: MediaStream | undefined) {
  const recordings = useRecordings.getState();
  recordings[screenId]?.recorder.stop();
  const recording = stream ? { stream, recorder: startRollingRecorder(stream) } : null;
  setRecordings({ ...recordings, [screenId]: recording });
}

/** Starts recording a screen that the user watches. Throws an error with a message for them. */
export function startRecording(talkKind: TalkKind, { userId, stream: shared }: WatchedScreen): void {
  const id = getScreenId(userId, shared.id);
  replaceRecording(id, shared);
  const stop = followTalk(talkKind, () => {
    const talk = getTalk(talkKind);
    const recordings = useRecordings.getState();
    if (!talk.watchedScreenIds.includes(id)) {
      stop();
      stopRecording(id);
      return;
    }
    // After a link was replaced, the same screen arrives as a new stream, and the old one receives nothing more.
    const stream = getWatchedScreens(talk).find(one => getScreenId(one.userId, one.stream.id) === id)?.stream;
    if (stream === recordings[id]?.stream) return;
    try {
      replaceRecording(id, stream);
    } catch (error) {
      console.warn('[clips] The recording could not go on', error);
      stop();
      stopRecording(id);
    }
  });
}

/** Returns the last half minute of a screen, or less if the recording has just started. */
export async function createClip({ userId, stream }: WatchedScreen): Promise<Clip> {
  const recording = useRecordings.getState()[getScreenId(userId, stream.id)];
  if (!recording) throw new Error('Nothing is being recorded.');
  return recording.recorder.createClip();
}
