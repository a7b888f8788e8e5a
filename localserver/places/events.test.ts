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
  const next = { status: 'Scheduled', startTime: nextStart(tea.startTime, 'Weekly') };
  expect(events.filter(({ name }) => name === 'Tea')).toMatchObject([next]);
});
