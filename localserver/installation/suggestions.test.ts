import { afterAll, beforeAll, expect, test } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';
import { signIn } from '../testPerson.ts';

let server: LocalServer;
beforeAll(async () => {
  server = await startLocalServer({ demo: true });
});
afterAll(() => server.close());

test('only the author and the voters of an idea are notified of its new status', async () => {
  const [maya, sam, ada, luca] = await Promise.all([
    signIn(server, 'maya'),
    signIn(server, 'sam'),
    signIn(server, 'ada'),
    signIn(server, 'luca'),
  ]);
  const title = 'Slippers at the door';
  await sam.request('POST', '/api/suggestions', { title, body: '', images: [] });
  const { items } = (await sam.request('GET', '/api/suggestions')).body;
  const idea = items.find((item: { title: string }) => item.title === title);
  await Promise.all([ada, maya].map(person => person.request('POST', `/api/suggestions/${idea.id}/vote`)));

  const others: string[] = [];
  const received = [sam, ada].map(person => person.next('SuggestionStatusChanged'));
  void luca.next('SuggestionStatusChanged').then(() => others.push('luca'));
  void maya.next('SuggestionStatusChanged').then(() => others.push('maya, who decided it'));
  const decision = { status: 1, note: 'Warm ones.' };
  expect((await sam.request('PUT', `/api/suggestions/${idea.id}/status`, decision)).status).toBe(403);
  await maya.request('PUT', `/api/suggestions/${idea.id}/status`, decision);
  expect(await Promise.all(received)).toEqual(Array(2).fill({ ...decision, title }));
  await Promise.all([luca, maya].map(({ hub }) => hub.invoke('GetActiveCall')));
  expect(others).toEqual([]);
});
