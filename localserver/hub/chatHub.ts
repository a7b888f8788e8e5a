import { createHash } from 'node:crypto';
import type { WebSocket } from 'ws';
import type { ChatHubMethods } from '#contract/chatHub.ts';
import { type Check, Refusal } from '../checks.ts';
import type { Account, Database } from '../database.ts';
import { watchMethods } from '../library/watch/sharing.ts';
import { notePlayed } from '../people/activity.ts';
import {
  activityMethods,
  presenceMethods,
  tellActivities,
  tellWhatHappens,
  tellWhoIsHere,
} from '../people/presence.ts';
import { newToken } from '../people/tokens.ts';
import { callMethods, loseFromCall } from '../talk/calls.ts';
import { directMethods } from '../talk/direct.ts';
import { messageMethods } from '../talk/messages.ts';
import { musicMethods, tellMusicTo } from '../talk/music.ts';
import { losePeer } from '../talk/peers.ts';
import { loseFromVoice, voiceMethods } from '../talk/voice.ts';
import { newConnection } from './connections.ts';
import type { HubMethods } from './methods.ts';
import { speakHubProtocol } from './protocol.ts';

const methods: HubMethods<ChatHubMethods> = {
  ...presenceMethods,
  ...activityMethods,
  ...messageMethods,
  ...directMethods,
  ...callMethods,
  ...voiceMethods,
  ...musicMethods,
  ...watchMethods,
};

type AnyMethod = { readonly checks: readonly Check<unknown>[]; readonly run: (...args: never[]) => unknown };

const methodNamed = new Map<string, AnyMethod>(Object.entries(methods));

/** Others learn the id of a connection, so it must not tell the token that opens it. */
const connectionIdOf = (connectionToken: string) =>
  createHash('sha256').update(connectionToken).digest('base64url').slice(0, 22);

/** What a client asks before it opens its socket. */
export function negotiate() {
  const connectionToken = newToken();
  return {
    negotiateVersion: 1,
    connectionId: connectionIdOf(connectionToken),
    connectionToken,
    availableTransports: [{ transport: 'WebSockets', transferFormats: ['Text'] }],
  };
}

/** Takes a signed-in person's connection to `/hubs/chat` until it closes. */
export function connectToChatHub(database: Database, user: Account, socket: WebSocket, url: URL) {
  const id = connectionIdOf(url.searchParams.get('id') ?? newToken());
  const onPhone = url.searchParams.get('device') === 'phone';
  const connection = newConnection(id, user.id, (event, ...args) => hub.tell(event, args), onPhone);

  // Whatever the client says, it heard what was said to it before.
  socket.on('message', () => connection.unheard.splice(0));
  const hub = speakHubProtocol(socket, {
    ready() {
      database.hub.connections.add(connection);
      tellWhoIsHere(database);
      tellWhatHappens(database, connection);
      tellMusicTo(database, user.id);
    },
    run(name, args) {
      const method = methodNamed.get(name);
      if (!method) throw new Refusal(501, `The local server cannot do this yet (${name}).`);
      const values = method.checks.map((check, index) => check(args[index], `Argument ${index + 1}`));
      // The name picks the method, and its checks give the arguments their types.
      return method.run(...([{ database, user, connection }, ...values] as never[]));
    },
    closed() {
      database.hub.connections.delete(connection);
      losePeer(database, connection);
      loseFromVoice(database, connection);
      loseFromCall(database, connection);
      notePlayed(database, connection);
      tellWhoIsHere(database);
      if (connection.game || connection.track) tellActivities(database);
    },
  });
}
