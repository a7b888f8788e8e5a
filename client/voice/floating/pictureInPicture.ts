import { ignoreFailure } from '#core/async.ts';

/** Safari's own way, which some of its versions have instead of the standard one. */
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

/** Brings this video back into the page when it is the floating one. */
export function exitPictureInPicture(video: WebKitVideo): void {
  if (document.pictureInPictureElement === video) {
    ignoreFailure(document.exitPictureInPicture(), 'it was closed in another way');
  } else if (video.webkitPresentationMode === FLOATING) {
    video.webkitSetPresentationMode?.('inline');
  }
}

/**
 * Lets a video float above all windows. It must show something already, and the user must just have asked for it. What
 * the browser knows to be impossible fails at once, without a promise.
 */
export function enterPictureInPicture(video: WebKitVideo): Promise<unknown> {
  if (document.pictureInPictureEnabled && typeof video.requestPictureInPicture === 'function')
    return video.requestPictureInPicture();
  if (!video.webkitSupportsPresentationMode?.(FLOATING))
    throw new Error('Picture-in-picture is not available for live calls in this browser.');
  video.webkitSetPresentationMode?.(FLOATING);
  return Promise.resolve();
}

/** Hears when a video begins and ends to float. Gives the function that ends it. */
export function watchPictureInPicture(video: WebKitVideo, onChange: (isFloating: boolean) => void) {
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
