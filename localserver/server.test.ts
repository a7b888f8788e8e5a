import { HubConnectionBuilder, LogLevel } from '@microsoft/signalr';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type LocalServer, startLocalServer } from './server.ts';

let server: LocalServer;
beforeAll(async () => {
  server = await startLocalServer();
});
afterAll(() => server.close());

async function ask(method: string, path: string, body?: unknown, token?: string) {
  const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) };
  const answer = await fetch(server.origin + path, { method, headers, body: JSON.stringify(body) });
  return { status: answer.status, body: answer.status === 204 ? undefined : await answer.json() };
}

test('a person registers with the e-mailed code, and the hub client connects', async () => {
  const { body } = await ask('POST', '/api/auth/register', {
    inviteCode: null,
    userName: 'maya',
    password: 'porch-light',
    displayName: 'Maya',
    email: 'maya@example.org',
    note: '',
    website: '',
  });
  const code = /\d{6}/.exec(server.outbox.letters.at(-1)?.text ?? '')?.[0];
  const session = await ask('POST', '/api/auth/verify-registration', { token: body.pendingToken, code });
  expect(session.body).toMatchObject({ user: { userName: 'maya', role: 'Owner' } });

  const hub = new HubConnectionBuilder()
    .withUrl(`${server.origin}/hubs/chat`, { accessTokenFactory: () => session.body.accessToken })
    .configureLogging(LogLevel.Warning)
    .build();
  const online = new Promise(resolve => hub.on('PresenceChanged', resolve));
  await hub.start();
  expect(await online).toEqual([session.body.user.id]);
  expect(await hub.invoke('GetActiveCall')).toBeNull();
  await hub.stop();
});
