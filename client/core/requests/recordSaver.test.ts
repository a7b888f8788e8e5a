/*
 * Starts two saves at once on a record held in a variable, to check that each builds on what is
 * stored and not on what the user was shown.
 */
import { expect, test } from 'vitest';
import { createRecordSaver } from './recordSaver.ts';

test('a save keeps the changes of others, and a second save at the same time keeps those of the first', async () => {
  const shown = { name: 'Soup', place: 'Kitchen', day: 1 };
  // The user still sees the record from before someone else changed the day.
  let stored = { ...shown, day: 2 };
  const save = createRecordSaver(
    async (_id: string) => stored,
    async whole => {
      stored = whole;
    },
  );
  // Without the queue both would load 'Soup', and the later one would undo ' and bread'.
  await Promise.all([
    save(() => ({ name: `${shown.name} and bread` }), 'soup'),
    save(({ place }) => ({ place: `${place} or porch` }), 'soup'),
  ]);
  expect(stored).toEqual({ name: 'Soup and bread', place: 'Kitchen or porch', day: 2 });
});
