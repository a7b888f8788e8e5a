/*
 * Translates the user's quality settings into capture constraints and encoder hints. Settings are
 * read at each call, so a later change doesn't affect a track that is already running.
 */
import { useSettings } from '#core/settings/settings.ts';

/**
 * Assumes 16:9, so 720 gives 1280 and 480 gives 853.
 */
const getWidth = (height: number) => Math.round((height * 16) / 9);

export function screenCaptureConstraints(): MediaTrackConstraints {
  const { screenResolution, screenFps } = useSettings.getState();
  const frameRate = { ideal: screenFps, max: screenFps };
  // Limits only the frame rate and leaves the size to the browser.
  if (screenResolution === 'source') return { frameRate };
  // Any value other than 720 or 1080 falls back to 1440.
  const height = { 720: 720, 1080: 1080 }[screenResolution as string] ?? 1440;
  const width = getWidth(height);
  return { frameRate, width: { ideal: width, max: width }, height: { ideal: height, max: height } };
}

export function cameraConstraints(): MediaTrackConstraints {
  const { cameraResolution, cameraFps } = useSettings.getState();
  const height = { 480: 480, 720: 720 }[cameraResolution as string] ?? 1080;
  // The size has no maximum, unlike a screen's, so a camera may deliver a larger picture.
  return {
    width: { ideal: getWidth(height) },
    height: { ideal: height },
    frameRate: { ideal: cameraFps, max: cameraFps },
  };
}

/** Sets whether the encoder of a shared screen prefers smooth movement or sharp details. */
export function hintScreen(track: MediaStreamTrack): void {
  track.contentHint = useSettings.getState().screenFps >= 60 ? 'motion' : 'detail';
}

export function hintCamera(track: MediaStreamTrack): void {
  track.contentHint = 'motion';
}
