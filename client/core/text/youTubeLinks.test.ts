/*
 * Checks which links are accepted as YouTube videos or playlists, and what is read from them.
 * Errors become text, so that accepted and rejected links fit in one table.
 */
import { expect, it } from 'vitest';
import { parseYoutubeLink, youTubePlaylistId } from './youTubeLinks.ts';

const ID = 'dQw4w9WgXcQ';

const read = (link: string) => {
  try {
    const { videoId, position } = parseYoutubeLink(link);
    return `${videoId} ${position}`;
  } catch (failure) {
    return String(failure);
  }
};

// `2h1s` is 2 * 3600 + 1 = 7201 seconds. `169h` is one hour over seven days, and the ID with an
// added `x` has 12 characters instead of 11.
it.each([
  [`https://www.youtube.com/watch?v=${ID}&t=1m30s`, `${ID} 90`],
  [`https://youtu.be/${ID}?start=42`, `${ID} 42`],
  [` https://m.youtube.com/shorts/${ID} `, `${ID} 0`],
  [`https://www.youtube-nocookie.com/embed/${ID}?t=2h1s`, `${ID} 7201`],
  [`http://youtu.be/${ID}`, 'Error: Enter an HTTPS YouTube video link.'],
  [`https://youtu.be:444/${ID}`, 'Error: Enter an HTTPS YouTube video link.'],
  [`https://youtube.com.example/watch?v=${ID}`, /Enter a YouTube watch/],
  [`https://youtu.be/${ID}x`, /Enter a YouTube watch/],
  [`https://youtu.be/${ID}?t=soon`, 'Error: The video start time is not valid.'],
  [`https://youtu.be/${ID}?t=169h`, /within seven days/],
])('parses or rejects %s', (link, expected) => {
  // An expected string only has to be contained in the result.
  expect(read(link)).toMatch(expected);
});

it('finds playlists, even in links to a video', () => {
  const list = 'PLx0sYbCqOb8TBPRdmBHs5Iftvv9TPboYG';
  expect(youTubePlaylistId(`https://music.youtube.com/playlist?list=${list}`)).toBe(list);
  expect(youTubePlaylistId(`https://youtu.be/${ID}?list=${list}`)).toBe(list);
  // Five characters are too few for a playlist ID, which needs at least ten.
  expect(youTubePlaylistId(`https://youtu.be/${ID}?list=short`)).toBeNull();
  expect(youTubePlaylistId(`https://a.example/?list=${list}`)).toBeNull();
});
