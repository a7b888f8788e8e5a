/** Safari's own functions. Some of its versions have them instead of the standard ones. */
type WebKitVideo = HTMLVideoElement & {
  readonly webkitPresentationMode?: string;
  readonly webkitSupportsPresentationMode?: (mode: string) => boolean;
  readonly webkitSetPresentationMode?: (mode: string) => void;
};

const FLOATING = 'picture-in-picture';

export function canPictureInPicture(video: WebKitVideo): boolean {
  const standard = document.pictureInPictureEnabled && typeof video.requestPictureInPicture === 'function';
  return standard || video.webkitSupportsPresentationMode?.(FLOATING) === true;
}

/** Closes picture-in-picture if it shows this video. */
export async function exitPictureInPicture(video: WebKitVideo): Promise<void> {
  if (document.pictureInPictureElement === video) await document.exitPictureInPicture();
  else if (video.webkitPresentationMode === FLOATING) video.webkitSetPresentationMode?.('inline');
}

/**
 * Opens picture-in-picture. The video must already show something, and the user must have just pressed something. If the
 * browser doesn't support it, this throws immediately instead of returning a promise that rejects.
 */
export function enterPictureInPicture(video: WebKitVideo): Promise<unknown> {
  if (document.pictureInPictureEnabled && typeof video.requestPictureInPicture === 'function')
    return video.requestPictureInPicture();
  if (!video.webkitSupportsPresentationMode?.(FLOATING))
    throw new Error('Picture-in-picture is not available for live calls in this browser.');
  video.webkitSetPresentationMode?.(FLOATING);
  return Promise.resolve();
}

/** Calls back when picture-in-picture opens or closes for this video. Returns a function that unsubscribes. */
export function subscribePictureInPicture(video: WebKitVideo, onChange: (isFloating: boolean) => void) {
  const stop = new AbortController();
  const options = { signal: stop.signal };
  video.addEventListener('enterpictureinpicture', () => onChange(true), options);
  video.addEventListener('leavepictureinpicture', () => onChange(false), options);
  video.addEventListener(
    'webkitpresentationmodechanged',
    () => onChange(video.webkitPresentationMode === FLOATING),
    options,
  );
  return () => stop.abort();
}
