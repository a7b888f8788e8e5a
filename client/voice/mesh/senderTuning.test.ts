/*
 * Checks the bitrate and downscaling that getSenderTuning picks for video as settings, peer count
 * and captured height vary. Each row runs through the pure function on top of the default
 * settings, so no connection is needed.
 */
import { expect, test } from 'vitest';
import { DEFAULT_SETTINGS } from '#core/settings/settingsRecord.ts';
import { getSenderTuning } from './senderTuning.ts';

// With 4 peers, 12,000,000 / 4 = 3,000,000, which is enough for 720 lines, so 1080 / 720 = 1.5.
test.each([
  ['screen', {}, 1, undefined, 12_000_000, 1],
  ['screen', {}, 4, undefined, 3_000_000, 1.5],
  ['screen', {}, 10, undefined, 1_200_000, 2],
  ['screen', { screenResolution: '720', screenFps: 30 }, 1, undefined, 2_500_000, 1],
  ['screen', { screenResolution: 'source' }, 1, 2160, 12_000_000, 1.5],
  ['screen', { screenResolution: '1440', screenFps: 120 }, 1, 1440, 12_000_000, 1],
  ['camera', {}, 1, 1080, 4_000_000, 1],
  ['camera', {}, 2, undefined, 2_000_000, 1.5],
  ['camera', { cameraResolution: '720' }, 1, 1080, 2_500_000, 1.5],
  ['camera', { cameraResolution: '480', cameraFps: 15 }, 1, 480, 500_000, 480 / 360],
] as const)(
  'scales the %s with settings %j to the bitrate that each of %i peers gets',
  (kind, chosen, peers, trackHeight, maxBitrate, scaleResolutionDownBy) => {
    const { encoding } = getSenderTuning(kind, { ...DEFAULT_SETTINGS, ...chosen }, { peers, trackHeight });
    expect(encoding).toMatchObject({ maxBitrate, scaleResolutionDownBy });
  },
);
