/**
 * Reads a video ID and start time, or a playlist ID, from a YouTube link. The video parser throws
 * errors for the user, while the playlist parser returns null. Both compare the whole host name,
 * so `youtube.com.example` doesn't pass.
 */
const MAIN_HOSTS = ['youtube.com', 'www.youtube.com', 'm.youtube.com'];
const PLAYER_HOST = 'www.youtube-nocookie.com';
const SHORT_HOST = 'youtu.be';

const MAX_START = 7 * 24 * 60 * 60;

export type LinkedVideo = {
  readonly videoId: string;
  /** In seconds. */
  readonly position: number;
};

function getVideoId({ hostname, pathname, searchParams }: URL): string | null | undefined {
  // Can still contain further slashes or be empty. The pattern in `parseYoutubeLink` rejects that.
  if (hostname === SHORT_HOST) return pathname.slice(1);
  if (hostname !== PLAYER_HOST && !MAIN_HOSTS.includes(hostname)) return null;
  if (pathname === '/watch') return searchParams.get('v');
  return /^\/(?:shorts|embed|live)\/([^/]*)/.exec(pathname)?.[1];
}

/** Parses `90`, `1m30s` or `1h`. */
function parseSeconds(start: string): number {
  if (/^\d+$/.test(start)) return Number(start);
  // Every part is optional, so the empty text of a link without a start time matches too, and the
  // defaults make it 0.
  const parts = /^(?:(\d+)h)?(?:(\d+)m)?(?:(\d+)s)?$/.exec(start);
  if (!parts) throw new Error('The video start time is not valid.');
  const [, hours = 0, minutes = 0, seconds = 0] = parts;
  return Number(hours) * 3_600 + Number(minutes) * 60 + Number(seconds);
}

/** Returns the video that a link leads to. Throws an error with a message for the user. */
export function parseYoutubeLink(text: string): LinkedVideo {
  const url = URL.canParse(text.trim()) ? new URL(text.trim()) : null;
  // `URL` drops the default port, so `:443` passes and `:444` doesn't. A text that is no URL also
  // ends here, as its protocol is undefined.
  if (url?.protocol !== 'https:' || url.username || url.password || url.port) {
    throw new Error('Enter an HTTPS YouTube video link.');
  }
  const videoId = getVideoId(url) ?? '';
  if (!/^[\w-]{11}$/.test(videoId)) {
    throw new Error('Enter a YouTube watch, share, Shorts or live video link.');
  }
  const position = parseSeconds(url.searchParams.get('t') ?? url.searchParams.get('start') ?? '');
  if (position > MAX_START) throw new Error('The video start time must be within seven days.');
  return { videoId, position };
}

/** Returns the playlist that a link opens or plays from. */
export function youTubePlaylistId(link: string): string | null {
  if (!URL.canParse(link)) return null;
  const { hostname, searchParams } = new URL(link);
  const id = searchParams.get('list') ?? '';
  const isTheirs = [...MAIN_HOSTS, 'music.youtube.com', SHORT_HOST].includes(hostname);
  return isTheirs && /^[\w-]{10,64}$/.test(id) ? id : null;
}
