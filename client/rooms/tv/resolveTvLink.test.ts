/*
 * Checks which video a link starts with, where it starts, and which videos follow, with the
 * playlist request replaced by a fixed answer.
 */
import { expect, it, vi } from 'vitest';
import { api } from '#core/requests/api.ts';
import { resolveTvLink } from './resolveTvLink.ts';

const LIST = 'list=PLporchPorch';
const [A, B, C] = ['PorchVideoA', 'PorchVideoB', 'PorchVideoC'];

// Each row has a link, the playlist's videos and the expected text. Null makes the request fail.
// In the third row the linked video isn't in the playlist, so the whole playlist follows it.
it.each([
  [`https://youtu.be/${B}?t=90`, [], `${B} 90 +`],
  [`https://youtu.be/${B}?t=90&${LIST}`, [A, B, C], `${B} 90 +${C}`],
  [`https://youtu.be/${C}?${LIST}`, [A, B], `${C} 0 +${A},${B}`],
  [`https://www.youtube.com/playlist?${LIST}`, [A, B], `${A} 0 +${B}`],
  [
    `https://www.youtube.com/playlist?${LIST}`,
    null,
    'Could not read that playlist. Check that it is public.',
  ],
  [`https://youtu.be/${A}?${LIST}`, null, `${A} 0 +`],
  ['hello', [], 'Enter an HTTPS YouTube video link.'],
  ['https://www.youtube.com/feed', [], 'Enter a YouTube watch, share, Shorts or live video link.'],
])('resolves %s with the playlist %j to %s', async (link, videoIds, expected) => {
  vi.spyOn(api, 'youtubePlaylist').mockImplementation(async () => {
    if (!videoIds) throw new Error('private');
    return { videoIds };
  });
  // Turns success and failure into text, so one comparison covers both.
  const found = await resolveTvLink(link).then(
    ({ first, rest }) => `${first.videoId} ${first.position} +${rest}`,
    (failure: Error) => failure.message,
  );
  expect(found).toBe(expected);
});
