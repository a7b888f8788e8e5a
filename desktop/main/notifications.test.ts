/*
 * Checks which notifications are merged, using a fake shell that records each notice and whether
 * it is still open. Fake timers place messages just inside or just outside the six-second burst.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { notifications } from './notifications.ts';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('combines messages that arrive close together in one conversation, but no other notifications', () => {
  const shown: { title: string; body: string; silent: boolean; isOpen: boolean; onClick(): void }[] = [];
  const activate = vi.fn();
  const show = notifications(
    {
      isSupported: () => true,
      show(notice) {
        const entry = { ...notice, isOpen: true };
        shown.push(entry);
        return {
          close() {
            entry.isOpen = false;
          },
        };
      },
    },
    activate,
  );
  const inChannel = (channelId: string, body: string) =>
    show({ title: channelId, body, silent: false, target: { type: 'channel', channelId }, isMessage: true });

  inChannel('sofa', 'one');
  inChannel('kitchen', 'elsewhere');
  // 5.9 seconds is still within the burst, so the second `sofa` message closes the first notice
  // and shows a silent count of 2. `kitchen` has a key of its own and stays open.
  vi.advanceTimersByTime(5_900);
  inChannel('sofa', 'two');
  expect(shown.filter(({ isOpen }) => isOpen)).toMatchObject([
    { title: 'kitchen', body: 'elsewhere', silent: false },
    { title: 'sofa', body: '2 new messages', silent: true },
  ]);
  shown.at(-1)?.onClick();
  expect(activate).toHaveBeenCalledWith({ type: 'channel', channelId: 'sofa' });

  // The second message restarted the timer, so the burst has ended only now, and the next message
  // shows its own text.
  vi.advanceTimersByTime(6_001);
  inChannel('sofa', 'after a pause');
  // This isn't marked as a message but shares the key `channel:sofa`: it ends the burst without
  // closing its notice, and the next message counts from 1.
  show({ title: 'Household', body: '6 more messages', target: { type: 'channel', channelId: 'sofa' } });
  inChannel('sofa', 'one more');
  // An empty title falls back to the program's name. Both notices have the key `misc`, but neither
  // is a message, so both stay open.
  show({ title: '', body: 'call' });
  show({ title: '', body: 'buzz' });
  expect(shown.slice(3).map(({ title, body, isOpen }) => [title, body, isOpen])).toEqual([
    ['sofa', 'after a pause', true],
    ['Household', '6 more messages', true],
    ['sofa', 'one more', true],
    ['Quorvel', 'call', true],
    ['Quorvel', 'buzz', true],
  ]);
});
