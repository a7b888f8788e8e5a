type VideoSources = {
  /** URL of a still picture, which the server stores with each uploaded video. */
  readonly poster?: string;
  /** The browser plays the first source that it supports. */
  readonly sources: readonly { readonly src: string; readonly type?: string }[];
};

const UPLOAD = /^(.*\/api\/uploads\/[0-9a-f]{32})\.(\w+)$/;
/** Few browsers support these formats. The server makes a copy that all browsers can play. */
const CONVERTED = /^(mkv|avi|mov)$/i;

export function getVideoSources(src: string): VideoSources {
  const [, base, extension = ''] = UPLOAD.exec(src) ?? [];
  if (!base) return { sources: [{ src }] };
  const copy = { src: `${base}.web.mp4`, type: 'video/mp4' };
  return { poster: `${base}.poster.jpg`, sources: CONVERTED.test(extension) ? [copy, { src }] : [{ src }] };
}
