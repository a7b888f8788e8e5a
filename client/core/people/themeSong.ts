/** A theme song is a link to a track, album or video on one of two sites. Both offer players that can be embedded. */

const SPOTIFY_PLAYER = 'https://open.spotify.com';
const YOUTUBE_PLAYER = 'https://www.youtube-nocookie.com';

export const THEME_SONG_EXAMPLE = 'https://open.spotify.com/track/4PTG3Z6ehGkBFwjybzWkR8';

const isAt = (host: string, domain: string) => host === domain || host.endsWith(`.${domain}`);

/** Returns the site of a theme song, for its badge. */
export function themeSongSource(url: string): 'Spotify' | 'YouTube' {
  const host = URL.canParse(url) ? new URL(url).hostname : '';
  return isAt(host, 'spotify.com') ? 'Spotify' : 'YouTube';
}

function youtubeId({ hostname, pathname, searchParams }: URL): string | undefined {
  if (hostname === 'youtu.be') return pathname.slice(1);
  if (!isAt(hostname, 'youtube.com')) return undefined;
  return searchParams.get('v') || /^\/(?:shorts|embed)\/([\w-]+)/.exec(pathname)?.[1];
}

/** True if a link from another user leads to a web page, so that it is safe to open. */
export const isWebPage = (url: string): boolean => URL.canParse(url) && new URL(url).protocol === 'https:';

/** Returns the URL of the embedded player for a song, or null for any other link. */
export function themeSongEmbedUrl(link: string): string | null {
  if (!isWebPage(link)) return null;
  const url = new URL(link);
  if (url.origin === SPOTIFY_PLAYER) {
    const path = /^\/(?:intl-[a-z]+\/)?((?:track|album|playlist|episode)\/[a-z\d]+)\/?$/i.exec(url.pathname);
    return path ? `${SPOTIFY_PLAYER}/embed/${path[1]}` : null;
  }
  const id = youtubeId(url);
  return id && /^[\w-]{6,20}$/.test(id) ? `${YOUTUBE_PLAYER}/embed/${id}?autoplay=1` : null;
}
