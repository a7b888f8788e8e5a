import { HubConnectionBuilder, LogLevel } from '@microsoft/signalr';
import type { ChatHub } from '../hub/chatHub.ts';

type Server = { readonly origin: string; readonly outbox: { readonly letters: readonly { text: string }[] } };

/** Another person on the same server, on a client of their own: a page's stores belong to one person. */
export type Friend = {
  readonly id: string;
  readonly hub: ChatHub;
  ask(method: 'GET' | 'POST' | 'PATCH', path: string, body?: unknown): Promise<unknown>;
};

/** Registers the person and connects them. The invite code comes from someone who is there already. */
export async function inviteFriend(server: Server, userName: string, inviteCode: string): Promise<Friend> {
  let token = '';
  async function ask(method: string, path: string, body?: unknown) {
    const response = await fetch(server.origin + path, {
      method,
      headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) },
      body: JSON.stringify(body),
    });
    if (!response.ok) throw new Error(`${method} ${path}: ${response.status} ${await response.text()}`);
    return response.status === 204 ? undefined : response.json();
  }

  const { pendingToken } = await ask('POST', '/api/auth/register', {
    inviteCode,
    userName,
    password: 'porch-light',
    displayName: userName,
    email: `${userName}@example.org`,
    note: '',
    website: '',
  });
  const code = /\d{6}/.exec(server.outbox.letters.at(-1)?.text ?? '')?.[0];
  const session = await ask('POST', '/api/auth/verify-registration', { token: pendingToken, code });
  token = session.accessToken;

  const hub: ChatHub = new HubConnectionBuilder()
    .withUrl(`${server.origin}/hubs/chat`, { accessTokenFactory: () => token })
    .configureLogging(LogLevel.Error)
    .build();
  await hub.start();
  return { id: session.user.id, hub, ask };
}
