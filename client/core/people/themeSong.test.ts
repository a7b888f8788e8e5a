/*
 * Checks which links become embedded players, and which site name a link gets. The two treat
 * unusable links differently: the player URL is null, while the label falls back to YouTube.
 */
import { expect, test } from 'vitest';
import { themeSongEmbedUrl, themeSongSource } from './themeSong.ts';

test('plays only links to songs on the two supported sites', () => {
  // Maps each link to its expected player URL. The language prefix and the query of a Spotify link
  // are dropped, and `short` fails because a video id needs at least six characters.
  const played = {
    'https://open.spotify.com/track/4PTG3Z6': 'https://open.spotify.com/embed/track/4PTG3Z6',
    'https://open.spotify.com/intl-de/track/4PTG3Z6?si=1': 'https://open.spotify.com/embed/track/4PTG3Z6',
    'https://open.spotify.com/artist/4PTG3Z6': null,
    'http://open.spotify.com/track/4PTG3Z6': null,
    'https://youtu.be/dQw4w9WgXcQ': 'https://www.youtube-nocookie.com/embed/dQw4w9WgXcQ?autoplay=1',
    'https://m.youtube.com/watch?v=dQw4w9WgXcQ':
      'https://www.youtube-nocookie.com/embed/dQw4w9WgXcQ?autoplay=1',
    'https://www.youtube.com/shorts/dQw4w9WgXcQ':
      'https://www.youtube-nocookie.com/embed/dQw4w9WgXcQ?autoplay=1',
    'https://www.youtube.com/watch?v=short': null,
    'https://notyoutube.com/watch?v=dQw4w9WgXcQ': null,
    'javascript:alert(1)': null,
    '': null,
  };
  expect(Object.fromEntries(Object.keys(played).map(link => [link, themeSongEmbedUrl(link)]))).toEqual(
    played,
  );
});

test('labels a song with the name of its site', () => {
  // The second host ends with `spotify.com` but has no dot before it, so it isn't a subdomain.
  const links = ['https://open.spotify.com/track/1', 'https://notspotify.com/track/1', 'no link'];
  expect(links.map(themeSongSource)).toEqual(['Spotify', 'YouTube', 'YouTube']);
});
