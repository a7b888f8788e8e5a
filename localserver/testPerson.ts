import { HubConnectionBuilder, LogLevel } from '@microsoft/signalr';
import type { ChatHubEvents, ChatHubMethods } from '#contract/chatHub.ts';
import type { SessionAnswer } from '#contract/people/session.ts';
import type { TypedHub } from '#core/hub/typedHub.ts';
import { DEMO_PASSWORD } from './demoData/addDemoData.ts';
import { totpCode } from './people/totp.ts';
import type { LocalServer } from './server.ts';

/** Sends one request; the tests read what they need from its answer. */
export async function ask(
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

/** The code in the e-mail that was sent last. */
export const newestCode = ({ outbox }: LocalServer): string =>
  /\d{6}/.exec(outbox.letters.at(-1)?.text ?? '')?.[0] ?? '';

export type Person = Awaited<ReturnType<typeof connect>>;

async function connect(server: LocalServer, { accessToken, user }: SessionAnswer) {
  const hub: TypedHub<ChatHubMethods, ChatHubEvents> = new HubConnectionBuilder()
    .withUrl(`${server.origin}/hubs/chat`, { accessTokenFactory: () => accessToken })
    .configureLogging(LogLevel.None)
    .build();
  await hub.start();
  return {
    id: user.id,
    accessToken,
    /** The real hub client. */
    hub,
    ask: (method: string, path: string, body?: unknown) => ask(server, method, path, body, accessToken),
    /** What the next such event carries, or the next one that `isIt` waits for. */
    next: <Event extends keyof ChatHubEvents>(
      event: Event,
      isIt: (carried: ChatHubEvents[Event][0]) => boolean = () => true,
    ) =>
      new Promise<ChatHubEvents[Event][0]>(resolve => {
        const take = (...[carried]: ChatHubEvents[Event]) => {
          if (!isIt(carried)) return;
          hub.off(event, take);
          resolve(carried);
        };
        hub.on(event, take);
      }),
  };
}

/** Somebody of the demo household, at a client of their own. */
export async function signIn(server: LocalServer, userName: string): Promise<Person> {
  const credentials = { userName, password: DEMO_PASSWORD, trustedDeviceToken: null };
  return connect(server, (await ask(server, 'POST', '/api/auth/login', credentials)).body);
}

/** Somebody new, at a client of their own. The invite code comes from someone who is there already. */
export async function inviteFriend(
  server: LocalServer,
  userName: string,
  inviteCode: string,
): Promise<Person> {
  const form = { userName, inviteCode, password: 'porch-light', email: `${userName}@example.org` };
  const { pendingToken: token } = (await ask(server, 'POST', '/api/auth/register', form)).body;
  const verification = { token, code: newestCode(server) };
  return connect(server, (await ask(server, 'POST', '/api/auth/verify-registration', verification)).body);
}

/** The key that an authenticator app makes of the secret. */
function fromBase32(secret: string): Uint8Array {
  const fives = [...secret].map(letter => 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567'.indexOf(letter));
  const bits = fives.map(five => five.toString(2).padStart(5, '0')).join('');
  return Uint8Array.from(bits.match(/.{8}/g) ?? [], byte => Number.parseInt(byte, 2));
}

/** What an authenticator app shows right now for the secret that was typed into it. */
export const authenticatorCode = (secret: string, at = Date.now()) => totpCode(fromBase32(secret), at);
