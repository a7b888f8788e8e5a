/*
 * Runs two simultaneous saves through `savesOver` on a record kept in a variable, after someone
 * else has changed another field of it.
 */
import { expect, test } from 'vitest';
import { savesOver } from './savesOver.ts';

test('a save keeps what others have changed, and the second of two at once keeps the changes of the first', async () => {
  let stored = { name: 'Soup', place: 'Kitchen', day: 1 };
  const save = savesOver(
    async (_id: string) => stored,
    async whole => {
      stored = whole;
    },
  );
  // Shown before somebody else puts it off.
  const shown = stored;
  // Replaces the object instead of changing it, so `shown` still has day 1. A save built from
  // `shown` would bring that day back.
  stored = { ...stored, day: 2 };
  await Promise.all([
    save(() => ({ name: `${shown.name} and bread` }), 'soup'),
    save(({ place }) => ({ place: `${place} or porch` }), 'soup'),
  ]);
  expect(stored).toEqual({ name: 'Soup and bread', place: 'Kitchen or porch', day: 2 });
});
