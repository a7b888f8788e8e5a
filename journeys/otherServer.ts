import { setTimeout as wait } from 'node:timers/promises';
import type { BrowserContext, Route } from 'playwright-core';
import type { allEndpoints } from '#contract/allEndpoints.ts';
import type { ChatHubEvents } from '#contract/chatHub.ts';
import type { LoungeHubEvents } from '#contract/loungeHub.ts';
import { findRoute } from '../localserver/web/api.ts';

/** The name of a response, an event or one of their fields. */
type Name<Field extends string> =
  keyof typeof allEndpoints | keyof ChatHubEvents | keyof LoungeHubEvents | Field;

/** Lists without a promised order. */
const ANY_ORDER: ReadonlySet<string> = new Set<Name<'interested' | 'participants' | 'userIds' | 'voterIds'>>([
  ...(['serverCategories', 'serverChannels', 'serverEvents', 'serverMembers', 'serverRoles'] as const),
  ...(['blocks', 'friends', 'friendsNow', 'muted', 'pendingFriends'] as const),
  ...(['channelPins', 'dmPins', 'getReceipts', 'library', 'lists'] as const),
  ...(['AwayChanged', 'DenPresenceState', 'DndChanged', 'PhoneChanged', 'PresenceChanged'] as const),
  ...(['LoungePresenceState', 'ScreenShareState', 'VoicePresenceState'] as const),
  ...(['DoorsChanged', 'RoomLayout', 'RoomTables'] as const),
  ...(['interested', 'participants', 'userIds', 'voterIds'] as const),
]);

/** Responses and fields whose records can have texts or numbers as ids, in addition to those whose model says so. */
const ANY_ID: ReadonlySet<string> = new Set<Name<'entries' | 'notes' | 'options' | 'photos' | 'poll'>>([
  ...(['add', 'create', 'library', 'list', 'lists', 'progress', 'refreshGenres', 'update'] as const),
  ...(['listSounds', 'RoomQueue'] as const),
  ...(['entries', 'notes', 'options', 'photos', 'poll'] as const),
]);

/** Fields that not every server sends. */
const OPTIONAL = new Set(['botUserId', 'durationSeconds', 'lastAt', 'thumbnailUrl']);
/** Not every server sends these if they are 0. */
const OPTIONAL_ZERO = new Set(['replyCount', 'slowmodeSeconds']);
/** Addresses on the server that can be relative or absolute. */
const ANY_ADDRESS = new Set(['attachmentUrl', 'badgeIcon', 'url']);

const UPLOADS = '/api/uploads/';
const UUID = /^[\da-f]{8}-[\da-f-]{27}$/;
const FIRST_NUMBER = 7_000_000_000;
/** The ids that pages know as numbers, counted from `FIRST_NUMBER`. */
const ids: string[] = [];

function toNumber(id: string): number {
  if (!ids.includes(id)) ids.push(id);
  return FIRST_NUMBER + ids.indexOf(id);
}

/** Changes the fraction of a second, whose length differs between servers. */
const changeTime = (text: string) =>
  text.replace(/^(\d{4}-\d\d-\d\dT[\d:]{8}\.\d{3})Z$/, (_, time) =>
    time.endsWith('0') ? `${time.replace(/\.?0+$/, '')}Z` : `${time}4567Z`,
  );

/** Returns the model of a field, or of the items of a list. */
const getModel = (model: unknown, key: string | number) => Object(Object(model)['?'] ?? model)[key];

/** Changes what the server sends to something else that means the same and is just as valid. */
function change(value: unknown, name: string, origin: string, model?: unknown): unknown {
  if (typeof value === 'string')
    return ANY_ADDRESS.has(name) && value.startsWith(UPLOADS) ? origin + value : changeTime(value);
  if (Array.isArray(value)) {
    const items = value.map(item => change(item, name, origin, getModel(model, 0)));
    return ANY_ORDER.has(name) ? items.reverse() : items;
  }
  // The payload comes from another page.
  if (typeof value !== 'object' || value === null || name === 'payload') return value;
  const fields = Object.entries(value).flatMap(([key, part]) => {
    if (part === null || OPTIONAL.has(key) || (part === 0 && OPTIONAL_ZERO.has(key))) return [];
    const like = getModel(model, key);
    const isAnyId = like === 'id' || (key === 'id' && ANY_ID.has(name));
    return [[key, isAnyId && UUID.test(part) ? toNumber(part) : change(part, key, origin, like)]];
  });
  // In a map, another entry would be another person or channel.
  const isMap = Object.keys(value).every(key => UUID.test(key));
  return Object.fromEntries(isMap ? fields : [...fields, ['addedLater', { id: 1 }]]);
}

/** Restores the ids and addresses in what a page sends. */
const restore = (sent: string, origin: string) =>
  sent
    .replaceAll(`"${origin}${UPLOADS}`, `"${UPLOADS}`)
    // In JSON, a number follows one of these characters, and the text that replaces it needs quotes.
    .replace(/([:,[]?)\b(70\d{8})\b/g, (whole, before, number) => {
      const id = ids[Number(number) - FIRST_NUMBER];
      if (!id) return whole;
      return before ? `${before}"${id}"` : id;
    });

/** Events arrive this much later, and so after the response to the action that caused them. */
const EVENT_DELAY_MS = 50;

async function answer(route: Route, origin: string) {
  const request = route.request();
  const endpoint = findRoute(request.method(), new URL(request.url()).pathname);
  if (!endpoint || request.headers()['content-type']?.startsWith('multipart/')) return route.fallback();
  const body = request.postData();
  const response = await route.fetch({
    url: restore(request.url(), origin),
    ...(body !== null && { postData: restore(body, origin) }),
  });
  // After a POST, the events arrive first.
  if (request.method() === 'POST') await wait(2 * EVENT_DELAY_MS);
  if (!response.ok()) return route.fulfill({ response });
  // If clients don't read the response, servers can send anything. If it is null, they can leave it out.
  if (response.status() === 204) return route.fulfill({ response, status: 200, json: { done: true } });
  const json = await response.json();
  if (json === null) return route.fulfill({ response, status: 204, body: '' });
  return route.fulfill({ response, json: change(json, endpoint.name, origin, endpoint.like) });
}

/** Ends every message of a hub. */
const END = '\u001e';
const split = (sent: string | Buffer): string[] => `${sent}`.split(END).filter(Boolean);

/**
 * Makes the local server look like another one to all pages of this browser: it does what the contract says, and nothing that
 * the contract doesn't promise.
 */
export async function imitateOtherServer(context: BrowserContext, origin: string) {
  // Requests fail if their page closes.
  await context.route(/\/api\/(?!uploads\/)/, route => answer(route, origin).catch(() => undefined));

  await context.routeWebSocket(/\/hubs\//, page => {
    const server = page.connectToServer();
    /** The called methods, by the id of the call. */
    const methods = new Map<string, string>();
    page.onMessage(sent => {
      for (const { invocationId, target } of split(sent).map(message => JSON.parse(message)))
        methods.set(invocationId, target);
      server.send(restore(`${sent}`, origin));
    });
    server.onMessage(sent => {
      for (const message of split(sent).map(text => JSON.parse(text))) {
        const { target = methods.get(message.invocationId), arguments: args, result, error } = message;
        const send = (changes: object) => page.send(JSON.stringify({ ...message, ...changes }) + END);
        if (args) {
          const changed = args.map((arg: unknown) => change(arg, target, origin));
          setTimeout(() => send({ arguments: changed }), EVENT_DELAY_MS);
        } else if (error) {
          // By default, the reason of a refusal stays on the server.
          send({ error: error.replace(/ HubException: .*/s, '') });
        } else {
          send(result === undefined ? {} : { result: change(result, target, origin) });
        }
      }
    });
  });
}
