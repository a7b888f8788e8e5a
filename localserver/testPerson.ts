import { HubConnectionBuilder, LogLevel } from '@microsoft/signalr';
import type { ChatHubEvents, ChatHubMethods } from '../contract/chatHub.ts';
import type { SessionAnswer } from '../contract/people/session.ts';
import { DEMO_PASSWORD } from './household/moveIn.ts';
import type { LocalServer } from './server.ts';

/** Sends one request; the tests read what they need from its answer. */
export async function ask(server: LocalServer, method: string, path: string, body?: unknown, token?: string) {
  const answer = await fetch(server.origin + path, {
    method,
    headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) },
    body: JSON.stringify(body),
  });
  return { status: answer.status, body: answer.status === 204 ? undefined : await answer.json() };
}

export type Person = Awaited<ReturnType<typeof signIn>>;

/** A person of the demo household, connected with the real hub client. */
export async function signIn(server: LocalServer, userName: string) {
  const credentials = { userName, password: DEMO_PASSWORD, trustedDeviceToken: null };
  const session: SessionAnswer = (await ask(server, 'POST', '/api/auth/login', credentials)).body;
  const hub = new HubConnectionBuilder()
    .withUrl(`${server.origin}/hubs/chat`, { accessTokenFactory: () => session.accessToken })
    .configureLogging(LogLevel.None)
    .build();
  await hub.start();
  return {
    id: session.user.id,
    ask: (method: string, path: string, body?: unknown) =>
      ask(server, method, path, body, session.accessToken),
    invoke: <Name extends keyof ChatHubMethods>(name: Name, ...args: Parameters<ChatHubMethods[Name]>) =>
      hub.invoke(name, ...args) as Promise<ReturnType<ChatHubMethods[Name]>>,
    /** What the next such event carries, or the next one that `isIt` waits for. */
    next: <Event extends keyof ChatHubEvents>(
      event: Event,
      isIt: (carried: ChatHubEvents[Event][0]) => boolean = () => true,
    ) =>
      new Promise<ChatHubEvents[Event][0]>(resolve => {
        const take = (carried: ChatHubEvents[Event][0]) => {
          if (!isIt(carried)) return;
          hub.off(event, take);
          resolve(carried);
        };
        hub.on(event, take);
      }),
    leave: () => hub.stop(),
  };
}
