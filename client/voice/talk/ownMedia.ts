import { ignoreFailure } from '#core/async.ts';
import { getHub } from '#core/hub/chatHub.ts';
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { isNativeAndroid } from '#core/platform/platform.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { useSettings } from '#core/settings/settings.ts';
import { sounds } from '#core/sounds/sounds.ts';
import type { AppAudioTrack } from '../capture/appAudio.ts';
import { startAppAudioTrack } from '../capture/appAudio.ts';
import { captureScreen } from '../capture/captureScreen.ts';
import { cameraConstraints, hintCamera, hintScreen, screenCaptureConstraints } from '../capture/quality.ts';
import { pickScreenSource } from '../capture/screenSources.ts';
import type { PeerMesh } from '../mesh/meshTypes.ts';
import type { TalkRules, TalkStore } from './rules.ts';

const isRefused = (error: unknown) => error instanceof Error && error.name === 'NotAllowedError';

/** Stops and removes a stream's tracks without calling their `onended`. */
function stopTracks(stream: MediaStream) {
  for (const track of stream.getTracks()) {
    track.onended = null;
    track.stop();
    stream.removeTrack(track);
  }
}

type Owner = {
  readonly store: TalkStore;
  readonly rules: TalkRules;
  readonly mesh: PeerMesh;
  /** Check this after every `await`: anything captured for a talk that is over must be stopped immediately. */
  readonly isOver: () => boolean;
};

/**
 * The user's own camera and screen. Each keeps the same stream during a talk, because others recognise it by its
 * id. Only the track changes.
 */
export function createOwnMedia({ store, rules, mesh, isOver }: Owner) {
  const camera = new MediaStream();
  const screen = new MediaStream();
  let screenAudio: AppAudioTrack | null = null;
  const opening = new Set<'camera' | 'screen'>();

  async function whileOpening(kind: 'camera' | 'screen', open: () => Promise<void>) {
    if (opening.has(kind)) return;
    opening.add(kind);
    await open().finally(() => opening.delete(kind));
    if (kind === 'camera' && !isOver()) store.setState({ cameraOpening: false });
  }

  /** If the server doesn't accept a camera or screen, nobody can see it, so turn it off here, too. */
  function handleFailure(error: unknown) {
    const { connecting, cameraOn, screenOn } = store.getState();
    // Sent again once the user has joined, and on reconnect.
    if (connecting || getHub().state !== 'Connected') return;
    if (isOver() || !(cameraOn || screenOn)) return;
    if (cameraOn) stopCamera();
    if (screenOn) stopScreen();
    rules.notify(getFailureText(error));
  }

  function sendVideoKinds() {
    const { cameraOn, screenOn } = store.getState();
    rules.sendVideoKinds(cameraOn ? camera.id : null, screenOn ? screen.id : null).catch(handleFailure);
  }
  const sendSharing = () => void rules.sendSharing?.(store.getState().screenOn).catch(handleFailure);

  /** Returns the camera's track, or null if the user has cancelled, or the talk has ended. */
  async function openCamera(
    facing: ConstrainDOMString,
    isWanted: () => boolean,
  ): Promise<MediaStreamTrack | null> {
    const video = { ...cameraConstraints(), facingMode: facing };
    const captured = await navigator.mediaDevices.getUserMedia({ video, audio: false });
    if (isOver() || !isWanted()) {
      stopTracks(captured);
      return null;
    }
    return captured.getVideoTracks()[0] ?? null;
  }

  function showCamera(track: MediaStreamTrack) {
    hintCamera(track);
    track.onended = stopCamera;
    stopTracks(camera);
    camera.addTrack(track);
    mesh.setTrack('camera', track, camera);
    store.setState({ cameraOn: true, selfVideo: camera });
    sendVideoKinds();
  }

  function stopCamera() {
    stopTracks(camera);
    mesh.setTrack('camera', null);
    store.setState({ cameraOn: false, selfVideo: null });
    sendVideoKinds();
  }

  async function startCamera() {
    const isWanted = () => store.getState().cameraOpening;
    try {
      const track = await openCamera(store.getState().cameraFacing, isWanted);
      if (track) showCamera(track);
    } catch (error) {
      if (isOver() || !isWanted()) return;
      rules.notify(
        isRefused(error)
          ? 'Quorvel cannot use your camera. Allow camera access in your browser or device settings.'
          : 'Could not start your camera. It may be in use by another app.',
      );
    }
  }

  /** Stops the first camera before opening the other one, because some phones can't open both at the same time. */
  async function turnCameraTo(cameraFacing: 'user' | 'environment') {
    const before = store.getState().cameraFacing;
    const isStillOn = () => store.getState().cameraOn;
    stopTracks(camera);
    try {
      const track = await openCamera({ exact: cameraFacing }, isStillOn);
      if (!track) return;
      store.setState({ cameraFacing });
      showCamera(track);
    } catch {
      const track = await openCamera(before, isStillOn).catch(() => null);
      if (track) showCamera(track);
      else if (!isOver() && isStillOn()) stopCamera();
    }
  }

  async function startScreen() {
    const { shareAppAudio } = useSettings.getState();
    try {
      const captured = await captureScreen(shareAppAudio, () =>
        rules.notify('Screen audio could not be captured. Try another app, or turn off audio sharing.'),
      );
      const [track] = captured.getVideoTracks();
      if (isOver() || !track) {
        stopTracks(captured);
        return;
      }
      showScreen(track);
      const [audio] = captured.getAudioTracks();
      if (audio) shareSound({ track: audio, stop: () => audio.stop() });
      else if (shareAppAudio) await shareAppSound();
    } catch (error) {
      // Not an error if the user closed the picker.
      if (isRefused(error) || isOver()) return;
      rules.notify(getFailureText(error, 'Could not share your screen.'));
    }
  }

  function showScreen(track: MediaStreamTrack) {
    hintScreen(track);
    track.onended = stopScreen;
    stopTracks(screen);
    screen.addTrack(track);
    mesh.setTrack('screen', track, screen);
    store.setState({ screenOn: true, selfScreen: screen });
    sendVideoKinds();
    sendSharing();
    sounds.screenShareStart();
  }

  /** Sends the sound with the screen's stream, so that others can match the two. */
  function shareSound(source: AppAudioTrack) {
    if (isOver() || !store.getState().screenOn || screenAudio) {
      source.stop();
      return;
    }
    screenAudio = source;
    mesh.setTrack('screenAudio', source.track, screen);
  }

  async function shareAppSound() {
    const { appAudio, platform } = getDesktopBridge();
    if (!appAudio && !platform && !isNativeAndroid)
      rules.notify(
        'No tab audio was shared. Choose a browser tab and enable tab audio in the browser picker.',
      );
    const source = await startAppAudioTrack();
    if (source) shareSound(source);
  }

  function stopScreen() {
    mesh.setTrack('screenAudio', null);
    screenAudio?.stop();
    screenAudio = null;
    stopTracks(screen);
    mesh.setTrack('screen', null);
    store.setState({ screenOn: false, selfScreen: null });
    sounds.screenShareStop();
    sendVideoKinds();
    sendSharing();
  }

  /** Call this when the quality settings have changed. */
  async function applyQuality(stream: MediaStream, constraints: MediaTrackConstraints) {
    const [track] = stream.getVideoTracks();
    if (!track) return;
    await ignoreFailure(track.applyConstraints(constraints), 'the device does what it can');
    mesh.retune();
  }

  return {
    sendVideoKinds,
    sendSharing,
    async toggleCamera(by?: 'button') {
      const { cameraOn, cameraOpening } = store.getState();
      if (cameraOn) {
        stopCamera();
        return;
      }
      store.setState({ cameraOpening: by === 'button' || !cameraOpening });
      await whileOpening('camera', startCamera);
    },
    flipCamera: (facing: 'user' | 'environment') => whileOpening('camera', () => turnCameraTo(facing)),
    async toggleScreen() {
      if (store.getState().screenOn) stopScreen();
      else await whileOpening('screen', startScreen);
    },
    applyCameraQuality: () => applyQuality(camera, cameraConstraints()),
    async applyScreenQuality() {
      const [track] = screen.getVideoTracks();
      if (track) hintScreen(track);
      await applyQuality(screen, screenCaptureConstraints());
    },
    close() {
      // Close the picker: this talk is over, and the next one may need it.
      if (opening.has('screen')) pickScreenSource(null);
      stopTracks(camera);
      stopTracks(screen);
      screenAudio?.stop();
      screenAudio = null;
    },
  };
}
