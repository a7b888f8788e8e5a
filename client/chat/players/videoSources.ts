type VideoSources = {
  /** The address of a still, which the server keeps beside each uploaded video. */
  readonly poster?: string;
  /** The first that the browser can play is played. */
  readonly sources: readonly { readonly src: string; readonly type?: string }[];
};

const UPLOAD = /^(.*\/api\/uploads\/[0-9a-f]{32})\.(\w+)$/;
/** Few browsers play these. The server makes a copy that all do. */
const CONVERTED = /^(mkv|avi|mov)$/i;

export function videoSources(src: string): VideoSources {
  const [, base, extension = ''] = UPLOAD.exec(src) ?? [];
  if (!base) return { sources: [{ src }] };
  const copy = { src: `${base}.web.mp4`, type: 'video/mp4' };
  return { poster: `${base}.poster.jpg`, sources: CONVERTED.test(extension) ? [copy, { src }] : [{ src }] };
}
