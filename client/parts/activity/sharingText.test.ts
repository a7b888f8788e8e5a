/*
 * Runs `getSharingText` over variations of one shared game and compares the resulting lines in
 * order.
 */
import { expect, test } from 'vitest';
import { getSharingText } from './sharingText.ts';

test('describes which activity others can see', () => {
  const playing = {
    hasFailed: false,
    ready: true,
    isOn: true,
    isHidden: false,
    game: 'Moth Hotel',
    spotify: null,
  };
  const track = { title: 'Slow Tide', artist: 'Marisol Vey' };
  // The third state has a track but no game, so it gets no suffix: ' · Spotify' is added only when
  // both are present and the game isn't hidden.
  const lines = [
    playing,
    { ...playing, spotify: track },
    { ...playing, game: null, spotify: track },
    { ...playing, isHidden: true },
    { ...playing, isHidden: true, spotify: track },
    { ...playing, isOn: false },
    { ...playing, ready: false },
    { ...playing, hasFailed: true },
  ].map(getSharingText);
  expect(lines).toEqual([
    'Sharing activity',
    'Sharing activity · Spotify',
    'Sharing activity',
    'This title is hidden',
    'Sharing Spotify · Game hidden',
    'Not sharing',
    'Loading sharing preferences',
    'Sharing needs attention',
  ]);
});
