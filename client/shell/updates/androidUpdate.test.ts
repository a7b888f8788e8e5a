/*
 * Checks which versions and feeds lead to an offer.
 */
import { expect, test } from 'vitest';
import { findOfferedUpdate } from './androidUpdate.ts';

const url = 'https://downloads.example/quorvel.apk';

// Parts compare as numbers, so 1.10.0 beats 1.9.9. `0-beta` parses as 0, which makes 2.0.0-beta
// equal to 2.0.0 and not newer.
test.each([
  ['1.10.0', '1.9.9', true],
  ['1.2.0', '1.2', false],
  ['1.2', '1.2.1', false],
  ['2.0.0-beta', '2.0.0', false],
  ['2.0.0-beta', '1.9', true],
])('offers %s to someone who has %s: %s', (versionName, installed, isOffered) => {
  expect(findOfferedUpdate({ versionName, url }, installed)).toEqual(
    isOffered ? { version: versionName, url } : null,
  );
});

test.each([null, {}, { versionName: '9.0' }, { versionName: '9.0', url: 'intent://x' }])(
  'offers nothing for the feed %j',
  feed => expect(findOfferedUpdate(feed, '1.0')).toBeNull(),
);
