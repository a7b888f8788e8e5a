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
