import { HubConnectionBuilder, LogLevel } from '@microsoft/signalr';
import type { ChatHubEvents, ChatHubMethods } from '#contract/chatHub.ts';
import type { LoungeHubEvents, LoungeHubMethods } from '#contract/loungeHub.ts';
import type { SessionAnswer } from '#contract/people/session.ts';
import type { TypedHub } from '#contract/typedHub.ts';
import { DEMO_PASSWORD } from './demoData/addDemoData.ts';
import { totpCode } from './people/totp.ts';
import type { LocalServer } from './server.ts';

/** Returns the status and body of the response. */
export async function sendRequest(
  server: LocalServer,
  method: string,
  path: string,
  body?: unknown,
  token?: string,
  more?: Readonly<Record<string, string>>,
) {
  const answer = await fetch(server.origin + path, {
    method,
    headers: {
      'Content-Type': 'application/json',
      ...(token && { Authorization: `Bearer ${token}` }),
      ...more,
    },
    body: JSON.stringify(body),
  });
  return { status: answer.status, body: answer.status === 204 ? undefined : await answer.json() };
}

export const getNewestCode = ({ outbox }: LocalServer): string =>
  /\d{6}/.exec(outbox.letters.at(-1)?.text ?? '')?.[0] ?? '';

/**
 * Opens the real client for one of the server's hubs. `next` waits for the next event of a kind, or for the
 * next one that `matches` accepts.
 */
async function openHub<Methods, Events extends Record<keyof Events, readonly unknown[]>>(
  server: LocalServer,
  path: string,
  accessToken: string,
) {
  const hub: TypedHub<Methods, Events> = new HubConnectionBuilder()
    .withUrl(server.origin + path, { accessTokenFactory: () => accessToken })
    .configureLogging(LogLevel.None)
    .build();
  await hub.start();
  const next = <Event extends keyof Events & string>(
    event: Event,
    matches: (payload: Events[Event][0]) => boolean = () => true,
  ) =>
    new Promise<Events[Event][0]>(resolve => {
      const handle = (...[payload]: Events[Event]) => {
        if (!matches(payload)) return;
        hub.off(event, handle);
        resolve(payload);
      };
      hub.on(event, handle);
    });
  return { hub, next };
}

export type Person = Awaited<ReturnType<typeof connect>>;

async function connect(server: LocalServer, answer: SessionAnswer) {
  const { accessToken, user } = answer;
  // The sign-in was refused, or the person is still waiting for access.
  if (!user) throw new Error(`Not signed in: ${JSON.stringify(answer)}`);
  return {
    ...(await openHub<ChatHubMethods, ChatHubEvents>(server, '/hubs/chat', accessToken)),
    id: user.id,
    accessToken,
    request: (method: string, path: string, body?: unknown) =>
      sendRequest(server, method, path, body, accessToken),
  };
}

/** Opens someone's connection for 3D rooms. It hasn't joined a room yet. */
export const openRoomHub = (server: LocalServer, { accessToken }: Person) =>
  openHub<LoungeHubMethods, LoungeHubEvents>(server, '/hubs/lounge', accessToken);

/** Signs someone in with a client of their own. People of the demo household don't need a password here. */
export async function signIn(
  server: LocalServer,
  userName: string,
  password = DEMO_PASSWORD,
): Promise<Person> {
  const credentials = { userName, password, trustedDeviceToken: null };
  return connect(server, (await sendRequest(server, 'POST', '/api/auth/login', credentials)).body);
}

/** Signs up a new person with a client of their own. The invite code comes from an existing user. */
export async function inviteFriend(
  server: LocalServer,
  userName: string,
  inviteCode: string,
): Promise<Person> {
  const form = { userName, inviteCode, password: 'porch-light', email: `${userName}@example.org` };
  const { body: registered } = await sendRequest(server, 'POST', '/api/auth/register', form);
  if (registered.error) throw new Error(`${userName} cannot sign up: ${registered.error}`);
  const verification = { token: registered.pendingToken, code: getNewestCode(server) };
  return connect(
    server,
    (await sendRequest(server, 'POST', '/api/auth/verify-registration', verification)).body,
  );
}

function fromBase32(secret: string): Uint8Array {
  const fives = [...secret].map(letter => 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567'.indexOf(letter));
  const bits = fives.map(five => five.toString(2).padStart(5, '0')).join('');
  return Uint8Array.from(bits.match(/.{8}/g) ?? [], byte => Number.parseInt(byte, 2));
}

export const getAuthenticatorCode = (secret: string, at = Date.now()) => totpCode(fromBase32(secret), at);
