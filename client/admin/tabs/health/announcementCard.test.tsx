// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { choose, eachOnPageOf, fieldOf, fill, press, see, show } from '#core/testing/screen.ts';
import { unlocked } from '../../testing/unlocked.ts';

eachOnPageOf('maya');

test('publishing an announcement clears its text, and keeps the look and duration for the next one', async () => {
  const { AnnouncementCard } = await import('./AnnouncementCard.tsx');
  const run = await unlocked();
  show(() => <AnnouncementCard run={run} />);
  const text = 'Text (plain, up to 200 characters)';
  await fill(text, 'Back in ten minutes');
  await choose('Look', 'Warning');
  await choose('For', 'Until cleared');
  await press('Publish');
  await see('until you clear it');
  await expect.poll(async () => (await fieldOf(text)).value).toBe('');
  expect((await fieldOf('Look')).textContent).toContain('Warning');
  expect((await fieldOf('For')).textContent).toContain('Until cleared');
});
