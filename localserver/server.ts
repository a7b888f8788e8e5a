import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { type WebSocket, WebSocketServer } from 'ws';
import { Refusal } from './checks.ts';
import { Database } from './database.ts';
import { addDemoData } from './demoData/addDemoData.ts';
import { endOldDenEntries } from './dens/entry.ts';
import { serveChatHub } from './hub/chatHub.ts';
import { SIGNED_OUT } from './hub/protocol.ts';
import { negotiate, type ServeHub } from './hub/serveHub.ts';
import { endAnnouncement } from './installation/announcement.ts';
import { isBlocked } from './installation/record/blocking.ts';
import { logFault } from './installation/record/faults.ts';
import { answerGamePicture, isGamePictureAddress } from './library/gamePictures.ts';
import { answerGifs, isGifAddress } from './library/gifs.ts';
import { serveWatchPicture, WATCH_PICTURES } from './library/watch/pictures.ts';
import { remindOfDueMessages } from './messages/savedMessages.ts';
import { postDueMessages } from './messages/scheduled.ts';
import type { Outbox } from './outbox.ts';
import { findAccountByToken, findSession } from './people/tokens.ts';
import { installBots } from './places/bots.ts';
import { startDueEvents } from './places/events.ts';
import { endLostDenCalls } from './places/lostAccess.ts';
import { serveLoungeHub } from './rooms/loungeHub.ts';
import { endLostVisits } from './rooms/people.ts';
import { endEmptyCalls } from './voice/calls.ts';
import { advanceMusic } from './voice/music.ts';
import { removeLostPeers } from './voice/peers.ts';
import { answerApi } from './web/api.ts';
import { serveClient } from './web/clientFiles.ts';
import { allowOrigins, answerFailure, answerJson, getBearerToken, getClientInfo } from './web/http.ts';
import { serveTvPlayer } from './web/tvPlayer.ts';
import { serveFile } from './web/uploads.ts';
import { serveVideoPage } from './web/videoPage.ts';

export type LocalServer = {
  /** Such as `http://localhost:4400`. */
  readonly origin: string;
  /** E-mails and push notifications that were not really sent. */
  readonly outbox: Outbox;
  /** Drops all live connections without closing them properly, as if the network had failed. */
  hangUp(): void;
  close(): Promise<void>;
};

/** In bytes. Far more than the longest text or session description needs, and far too little to keep the server busy. */
const MAX_HUB_MESSAGE_BYTES = 256_000;

/** Invitation link to an event. It opens the client. */
const EVENT_LINK = /^\/events\/([\w-]+)$/;

type Settings = {
  /** Any free port if missing. */
  readonly port?: number;
  /** Fills the server with people, servers and conversations. */
  readonly demo?: boolean;
  /** Adds more data at the start. */
  readonly more?: (database: Database) => void;
  /** If false, the server has no access to a catalog of movies and shows. */
  readonly catalog?: boolean;
  /** Folder with the built client, which is served next to the API. */
  readonly clientDir?: string;
};

/** By path. */
const hubs = new Map<string, ServeHub>([
  ['/hubs/chat', serveChatHub],
  ['/hubs/lounge', serveLoungeHub],
]);

/** Never throws, whatever was requested. An error would write the address to the log, including its token. */
const getAddress = ({ url = '' }: IncomingMessage) => new URL(`http://localhost/${url.replace(/^\/+/, '')}`);

async function answer(
  database: Database,
  clientDir: string | undefined,
  request: IncomingMessage,
  response: ServerResponse,
) {
  const url = getAddress(request);
  response.setHeader('X-Content-Type-Options', 'nosniff');
  // The outbox contains everyone's codes. Other sites in the same browser must not be able to read it.
  if (url.pathname !== '/dev/outbox') allowOrigins(request, response);
  if (isBlocked(database, getClientInfo(request))) throw new Refusal(403, 'Your address is blocked.');
  if (request.method === 'OPTIONS') {
    response.writeHead(204).end();
  } else if (hubs.has(/^(.+)\/negotiate$/.exec(url.pathname)?.[1] ?? '')) {
    if (!findAccountByToken(database, getBearerToken(request))) throw new Refusal(401, 'Please sign in.');
    answerJson(response, negotiate());
  } else if (url.pathname === '/dev/outbox') {
    const { letters, pushes } = database.outbox;
    answerJson(response, { letters, pushes });
  } else if (url.pathname.startsWith('/api/uploads/')) {
    serveFile(database, request, response, url.pathname);
  } else if (isGifAddress(url)) {
    answerGifs(request, response, url);
  } else if (url.pathname.startsWith(WATCH_PICTURES)) {
    serveWatchPicture(database, response, url);
  } else if (isGamePictureAddress(url)) {
    answerGamePicture(database, response, url);
  } else if (EVENT_LINK.test(url.pathname)) {
    response.writeHead(302, { Location: url.pathname.replace(EVENT_LINK, '/?event=$1') }).end();
  } else if (url.pathname === '/lounge/embed') {
    serveVideoPage(response);
  } else if (url.pathname === '/lounge/player') {
    serveTvPlayer(response);
  } else if (clientDir && !url.pathname.startsWith('/api/')) {
    await serveClient(clientDir, request, response, url);
  } else {
    await answerApi(database, request, response, url);
  }
}

/** Does everything that is due. The server runs this every second. */
function tick(database: Database) {
  const now = Date.now();
  postDueMessages(database, now);
  remindOfDueMessages(database, now);
  startDueEvents(database, now);
  removeLostPeers(database, now);
  endEmptyCalls(database, now);
  advanceMusic(database, now);
  endAnnouncement(database, now);
  endOldDenEntries(database, now);
  endLostVisits(database);
  endLostDenCalls(database);
}

export async function startLocalServer({
  port = 0,
  demo = false,
  more,
  catalog = true,
  clientDir,
}: Settings = {}): Promise<LocalServer> {
  const database = new Database();
  installBots(database);
  if (demo) await addDemoData(database);
  more?.(database);
  if (!catalog) database.watchCatalog = null;
  const http = createServer((request, response) => {
    answer(database, clientDir, request, response).catch(failure => {
      logFault(database, failure);
      answerFailure(response, failure);
    });
  });

  const sockets = new WebSocketServer({ noServer: true, maxPayload: MAX_HUB_MESSAGE_BYTES });
  http.on('upgrade', (request, socket, head) => {
    const url = getAddress(request);
    // Browsers can't send headers with a socket, so they send the token in the query.
    const session = findSession(database, getBearerToken(request) ?? url.searchParams.get('access_token'));
    const user = database.accounts.get(session?.userId ?? '');
    const client = getClientInfo(request);
    const serve = hubs.get(url.pathname);
    if (!serve || !session || !user || isBlocked(database, client)) {
      // The socket has no other error listener, and an unhandled error would end the process.
      socket.on('error', () => socket.destroy());
      socket.end('HTTP/1.1 401 Unauthorized\r\n\r\n');
      return;
    }
    sockets.handleUpgrade(request, socket, head, (opened: WebSocket) => {
      const held = { ip: client.ip, close: () => opened.close(SIGNED_OUT) };
      session.connections.add(held);
      opened.on('close', () => session.connections.delete(held));
      serve(database, user, opened, url);
    });
  });

  await new Promise<void>((listening, failed) => {
    http.once('error', failed);
    http.listen(port, listening);
  });
  const clock = setInterval(() => tick(database), 1000);
  const hangUp = () => {
    for (const socket of sockets.clients) socket.terminate();
  };
  database.origin = `http://localhost:${(http.address() as AddressInfo).port}`;
  return {
    origin: database.origin,
    outbox: database.outbox,
    hangUp,
    close() {
      clearInterval(clock);
      hangUp();
      return new Promise(closed => {
        http.close(() => closed());
        http.closeAllConnections();
      });
    },
  };
}
