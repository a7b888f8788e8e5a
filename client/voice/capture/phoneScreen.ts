/*
 * Turns the JPEG frames and PCM sound that the phone's plugin sends into an ordinary
 * `MediaStream`. Frames are painted on a canvas that is captured as the video track, while sound
 * goes through `createPcmTrack`. The video track owns the capture: its replaced `stop` also
 * removes the listeners, ends the sound and stops the plugin.
 */
import { ignoreFailure } from '#core/async.ts';
import { decodeBase64 } from '#core/records/base64.ts';
import { createPcmTrack } from './pcmTrack.ts';
import type { ScreenCapturePlugin } from './phonePlugins.ts';

const CAPTURE = { maxWidth: 1280, fps: 12, quality: 55 };

type Options = { readonly wantAudio: boolean; readonly onAudioUnavailable?: () => void };

/** Returns a function that draws a frame of the phone's screen. Skips frames that arrive while another is being decoded. */
function createPainter(canvas: HTMLCanvasElement, context: CanvasRenderingContext2D) {
  // Without this, slow decoding would let frames pile up, and an older one could be painted over a
  // newer one.
  let isReading = false;
  return async ({ data }: { readonly data: string }) => {
    if (isReading) return;
    isReading = true;
    try {
      const bytes = decodeBase64(data);
      const picture = await createImageBitmap(new Blob([bytes], { type: 'image/jpeg' }));
      // Setting a canvas's size clears it, even if the size is the same, so only do it when the
      // size changes, such as when the phone is turned.
      if (canvas.width !== picture.width) canvas.width = picture.width;
      if (canvas.height !== picture.height) canvas.height = picture.height;
      context.drawImage(picture, 0, 0);
      picture.close();
    } catch {
      // Skip a broken frame. The next one follows immediately.
    } finally {
      isReading = false;
    }
  };
}

/**
 * Captures the screen of an Android phone, which web pages can't do themselves. Stopping the video track ends the capture.
 */
export async function startNativeScreenCapture(
  plugin: ScreenCapturePlugin,
  { wantAudio, onAudioUnavailable }: Options,
): Promise<MediaStream> {
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d');
  if (!context) throw new Error('Could not share your screen.');
  const pcm = wantAudio ? createPcmTrack(48_000, 2) : null;

  let video: MediaStreamTrack | undefined;
  // Added before the plugin starts, so that no early event is missed. These are promises of
  // handles, so `release` can also remove a listener that is still being added.
  const listeners = [
    plugin.addListener('frame', createPainter(canvas, context)),
    plugin.addListener('stopped', () => {
      video?.stop();
      // A track that is stopped by code doesn't fire `ended` itself, so whoever listens for the
      // end of the sharing needs this event.
      video?.dispatchEvent(new Event('ended'));
    }),
  ];
  if (pcm) listeners.push(plugin.addListener('audio', ({ data }) => pcm.push(data)));
  if (pcm && onAudioUnavailable) {
    listeners.push(plugin.addListener('audioUnavailable', onAudioUnavailable));
  }
  function release() {
    for (const listener of listeners) {
      ignoreFailure(
        listener.then(({ remove }) => remove()),
        'it was never added',
      );
    }
    pcm?.stop();
  }

  try {
    const { width, height } = await plugin.start({ ...CAPTURE, includeAudio: wantAudio });
    // Gives the track the phone's size before the first frame has been painted.
    Object.assign(canvas, { width, height });
    const stream = canvas.captureStream(CAPTURE.fps);
    [video] = stream.getVideoTracks();
    if (!video) throw new Error('Could not share your screen.');
    // Keeps the original method, because calling `video.stop` inside its replacement would only
    // reach the replacement again.
    const stopTrack = video.stop.bind(video);
    let isStopped = false;
    video.stop = () => {
      // A second call does nothing, for example when the page has stopped the track and the phone
      // then reports `stopped`.
      if (isStopped) return;
      isStopped = true;
      stopTrack();
      release();
      ignoreFailure(plugin.stop(), 'the phone has ended it already');
    };
    if (pcm) stream.addTrack(pcm.track);
    return stream;
  } catch (error) {
    // Also reached when the plugin has started but the canvas gave no video track, so both sides
    // are cleaned up.
    release();
    ignoreFailure(plugin.stop(), 'it had not begun');
    throw error;
  }
}
