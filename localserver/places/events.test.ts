import { afterAll, beforeAll, expect, test } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';
import { signIn } from '../testPerson.ts';
import { nextStart } from './events.ts';

let server: LocalServer;
beforeAll(async () => {
  server = await startLocalServer({ demo: true });
});
afterAll(() => server.close());

test('events announce themselves, start by themselves, and make place for their next one', async () => {
  const [sam, theo] = await Promise.all([signIn(server, 'sam'), signIn(server, 'theo')]);
  const porch = (await sam.ask('GET', '/api/servers')).body[0].id;
  const heard = (kind: string, name: string) =>
    theo.next('EventAlert', alert => alert.kind === kind && alert.name === name);
  const plan = async (name: string, startsInMinutes: number) => {
    const input = {
      name,
      description: null,
      locationType: 'External',
      channelId: null,
      externalLocation: 'The kitchen',
      startTime: new Date(Date.now() + startsInMinutes * 60_000).toISOString(),
      frequency: 'Weekly',
      coverImageUrl: null,
    };
    return (await sam.ask('POST', `/api/servers/${porch}/events`, input)).body;
  };

  const alerts = [heard('created', 'Tea'), heard('startingSoon', 'Cake'), heard('started', 'Tea')];
  const tea = await plan('Tea', 0);
  await plan('Cake', 10);
  await Promise.all(alerts);

  expect((await theo.ask('POST', `/api/events/${tea.id}/end`)).status).toBe(403);
  await sam.ask('POST', `/api/events/${tea.id}/end`);
  const events: { name: string }[] = (await theo.ask('GET', `/api/servers/${porch}/events`)).body;
  const next = { status: 'Scheduled', startTime: nextStart({ ...tea, firstStart: tea.startTime }) };
  expect(events.filter(({ name }) => name === 'Tea')).toMatchObject([next]);
});

const march = (day: number, hour = 20) => new Date(2026, 2, day, hour);

test.each([
  [
    'a short month ends it',
    'Monthly',
    new Date(2026, 0, 31, 20),
    new Date(2026, 1, 1),
    new Date(2026, 1, 28, 20),
  ],
  ['the day comes back', 'Monthly', new Date(2026, 0, 31, 20), march(1), march(31)],
  ['ended on time', 'Weekly', march(2), march(2, 22), march(9)],
  ['ended weeks late', 'Biweekly', march(2), march(29), march(30)],
  ['ended before it was due', 'Weekly', march(9), march(3), march(16)],
] as const)(
  'a repeated event takes place again on the next date to come: %s',
  (_, frequency, first, now, next) => {
    const start = first.toISOString();
    expect(nextStart({ firstStart: start, startTime: start, frequency }, now.getTime())).toBe(
      next.toISOString(),
    );
  },
);
