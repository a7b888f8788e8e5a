/*
 * Turns a request to one of the contract's endpoints into a call to the function that implements
 * it, and writes the result as JSON. When the module loads, the endpoint definitions become a
 * sorted list of patterns, and the functions from each feature area are merged into one table; the
 * endpoint's name links the two. For each request, the address is matched first, then the sender
 * is identified, and the body is read only after these checks pass. Refusals are thrown, not
 * written to the response here.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { allEndpoints } from '#contract/allEndpoints.ts';
import type { AnyEndpoint } from '#contract/endpoint.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { denHandlers } from '../dens/handlers.ts';
import { adminHandlers } from '../installation/admin/handlers.ts';
import { announcementHandlers } from '../installation/announcement.ts';
import { guardConsole, toConsoleRefusal } from '../installation/console.ts';
import { reportHandlers } from '../installation/reports.ts';
import { suggestionHandlers } from '../installation/suggestions.ts';
import { gameHandlers } from '../library/games.ts';
import { catalogHandlers } from '../library/watch/catalog.ts';
import { collectionHandlers } from '../library/watch/collections.ts';
import { sharingHandlers } from '../library/watch/sharing.ts';
import { channelTableHandlers } from '../messages/channelTables.ts';
import { directHandlers } from '../messages/direct.ts';
import { mediaHandlers } from '../messages/media.ts';
import { messageHandlers } from '../messages/messages.ts';
import { savedMessageHandlers } from '../messages/savedMessages.ts';
import { scheduledHandlers } from '../messages/scheduled.ts';
import { accountHandlers } from '../people/account.ts';
import { activityHandlers } from '../people/activity.ts';
import { characterHandlers } from '../people/character.ts';
import { friendHandlers } from '../people/friends.ts';
import { mfaHandlers } from '../people/mfa.ts';
import { profileHandlers } from '../people/profiles.ts';
import { pushHandlers } from '../people/push.ts';
import { sessionHandlers } from '../people/session.ts';
import { findSession } from '../people/tokens.ts';
import { botHandlers } from '../places/bots.ts';
import { channelHandlers } from '../places/channels.ts';
import { eventHandlers } from '../places/events.ts';
import { moderationHandlers } from '../places/moderation.ts';
import { roleHandlers } from '../places/roles.ts';
import { serverHandlers } from '../places/servers.ts';
import { memoryHandlers } from '../rooms/memories.ts';
import { callHandlers } from '../voice/calls.ts';
import type { Handlers } from './handlers.ts';
import { answerJson, getBearerToken, getClientInfo, readBody } from './http.ts';

/**
 * The keys must be endpoint names, because requests look functions up by them. If two groups
 * shared a key, the later spread would win.
 */
const handlers: Handlers<typeof allEndpoints> = {
  ...sessionHandlers,
  ...accountHandlers,
  ...mfaHandlers,
  ...pushHandlers,
  ...savedMessageHandlers,
  ...scheduledHandlers,
  ...activityHandlers,
  ...characterHandlers,
  ...friendHandlers,
  ...profileHandlers,
  ...serverHandlers,
  ...channelHandlers,
  ...roleHandlers,
  ...moderationHandlers,
  ...eventHandlers,
  ...botHandlers,
  ...messageHandlers,
  ...channelTableHandlers,
  ...directHandlers,
  ...mediaHandlers,
  ...callHandlers,
  ...denHandlers,
  ...memoryHandlers,
  ...announcementHandlers,
  ...reportHandlers,
  ...suggestionHandlers,
  ...adminHandlers,
  ...gameHandlers,
  ...catalogHandlers,
  ...collectionHandlers,
  ...sharingHandlers,
};

/**
 * The functions expect different calls, and a parameter of type `never` lets one map hold them
 * all. The price is the cast where they are called.
 */
const handlerNamed = new Map<string, (call: never) => unknown>(Object.entries(handlers));

/** Converts `/api/dms/{conversationId}` to a regular expression with a group of that name. */
function pattern({ path }: AnyEndpoint): RegExp {
  // A parameter matches exactly one non-empty segment, so `/api/dms/{conversationId}` accepts
  // `/api/dms/7` but not `/api/dms/7/pins`.
  return new RegExp(`^${path.replaceAll(/\{(\w+)\}/g, '(?<$1>[^/]+)')}$`);
}

/**
 * Gives one more than the number of parameters: 1 for `/api/profiles/me`, 2 for a path with one
 * parameter. Only the order matters to the sort.
 */
const countNames = ({ path }: AnyEndpoint) => path.split('{').length;

/** Paths with fewer parameters come first, so that `me` in `/api/profiles/me` isn't mistaken for a user's id. */
const routes = Object.entries<AnyEndpoint>(allEndpoints)
  .sort(([, one], [, other]) => countNames(one) - countNames(other))
  .map(([name, endpoint]) => ({ name, ...endpoint, pattern: pattern(endpoint) }));

/** Returns the endpoint at this address, with its name. */
export const findRoute = (method: string | undefined, path: string) =>
  routes.find(one => one.method === method && one.pattern.test(path));

/** Handles a request to one of the contract's endpoints. */
export async function answerApi(
  database: Database,
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
) {
  const route = findRoute(request.method, url.pathname);
  if (!route) throw new Refusal(404, 'There is nothing at this address.');

  const session = findSession(database, getBearerToken(request));
  const account = database.accounts.get(session?.userId ?? '');
  // Endpoints under `/api/auth/` can run without an account, so their functions may get an
  // undefined `user`. A session whose account no longer exists is refused elsewhere, just like a
  // missing one.
  if (!account && !url.pathname.startsWith('/api/auth/')) throw new Refusal(401, 'Please sign in.');
  const handler = handlerNamed.get(route.name);
  if (!handler) throw new Refusal(501, `The local server can't do this yet (${route.name}).`);

  const client = getClientInfo(request);
  const adminSession = request.headers['x-admin-session']?.toString();
  const isForConsole = url.pathname.startsWith('/api/admin/');
  // The account is certain to exist here, since console paths were refused above without one;
  // testing it again narrows the type. If the guard throws, the body isn't read and the function
  // doesn't run.
  if (account && isForConsole)
    guardConsole(database, { name: route.name, user: account, client, adminSession });

  const path = Object.entries(route.pattern.exec(url.pathname)?.groups ?? {});
  const body = await readBody(request, account !== undefined);
  // Path values are decoded after matching, so `a%2Fb` stays one segment and arrives as `a/b`. If
  // a query name is repeated, its last value is kept.
  const call = {
    database,
    user: account,
    session,
    client,
    adminSession,
    path: Object.fromEntries(path.map(([name, value]) => [name, decodeURIComponent(value)])),
    query: Object.fromEntries(url.searchParams),
    // The check runs when the function asks for the body, so its refusal is caught below like the
    // function's other failures.
    body: (check: (value: unknown, name: string) => unknown) => check(body, 'The request'),
  };
  try {
    // The route picked this handler, so the call has the form that it expects.
    answerJson(response, await handler(call as never));
  } catch (failure) {
    throw isForConsole ? toConsoleRefusal(failure) : failure;
  }
}
