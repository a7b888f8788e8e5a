import { expect, test, vi } from 'vitest';
import { wait } from '../async.ts';
import { createRecordSaver } from './recordSaver.ts';

/** A record on a server, and devices with different latencies. */
function sharedRecord<Stored extends object>(first: Stored) {
  const record = { stored: first };
  const device = (ms = 0) =>
    createRecordSaver(
      async (_id: string) => {
        await wait(ms);
        return record.stored;
      },
      async whole => {
        await wait(ms);
        record.stored = whole;
      },
    );
  return { record, device };
}

test('a save keeps the changes of others, and a second save at the same time keeps those of the first', async () => {
  const { record, device } = sharedRecord({ name: 'Soup', place: 'Kitchen', day: 1 });
  const save = device();
  // The user still sees the record from before someone else changed the day.
  const shown = record.stored;
  record.stored = { ...shown, day: 2 };
  await Promise.all([
    save(() => ({ name: `${shown.name} and bread` }), 'soup'),
    save(({ place }) => ({ place: `${place} or porch` }), 'soup'),
  ]);
  expect(record.stored).toEqual({ name: 'Soup and bread', place: 'Kitchen or porch', day: 2 });
});

test('two devices that save at the same moment both keep their changes', async () => {
  vi.useFakeTimers();
  const { record, device } = sharedRecord({ name: 'Soup', place: 'Kitchen', day: 1 });
  const [desktop, phone] = [device(20), device(30)];
  void desktop(() => ({ name: 'Bread', day: 2 }), 'soup');
  void phone(() => ({ place: 'Porch', day: 3 }), 'soup');
  await vi.runAllTimersAsync();
  // If both change the same field, the later choice wins.
  expect(record.stored).toEqual({ name: 'Bread', place: 'Porch', day: 3 });
  vi.useRealTimers();
});
