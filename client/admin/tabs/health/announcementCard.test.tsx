// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import {
  choose,
  click,
  fill,
  findField,
  openPageForEach,
  render,
  waitForText,
} from '#core/testing/screen.ts';
import { getAdminCall } from '../../testing/adminCall.ts';

openPageForEach('maya');

// The look is changed to Warning and the duration to Until cleared before publishing, so the last
// two checks can tell a kept choice from a reset.
test('publishing an announcement clears its text, and keeps the look and duration for the next one', async () => {
  const { AnnouncementCard } = await import('./AnnouncementCard.tsx');
  const run = await getAdminCall();
  render(() => <AnnouncementCard run={run} />);
  const text = 'Text (plain, up to 200 characters)';
  await fill(text, 'Back in ten minutes');
  await choose('Look', 'Warning');
  await choose('For', 'Until cleared');
  await click('Publish');
  await waitForText('until you clear it');
  // Publishing finishes asynchronously, so the field is looked up again on each try until it is
  // empty.
  await expect.poll(async () => (await findField(text)).value).toBe('');
  expect((await findField('Look')).textContent).toContain('Warning');
  expect((await findField('For')).textContent).toContain('Until cleared');
});
