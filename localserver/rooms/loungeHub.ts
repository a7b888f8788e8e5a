/*
 * Combines the methods of the room features into one hub and ties a connection to the room it
 * visits. A client connects without a visit, and when it disconnects it leaves its room as if it
 * had walked out.
 */
import type { LoungeHubEvents, LoungeHubMethods } from '#contract/loungeHub.ts';
import type { HubMethods } from '../hub/methods.ts';
import { serveHub } from '../hub/serveHub.ts';
import { avatarMethods } from './avatars.ts';
import { chatMethods } from './chat.ts';
import { doorMethods } from './doors.ts';
import { tableMethods } from './gameTableMethods.ts';
import { leaveRoom } from './people.ts';
import type { Visitor } from './room.ts';
import { televisionMethods } from './television.ts';

const methods: HubMethods<LoungeHubMethods, Visitor> = {
  ...avatarMethods,
  ...chatMethods,
  ...televisionMethods,
  ...doorMethods,
  ...tableMethods,
};

export const serveLoungeHub = serveHub<LoungeHubEvents, Visitor>({
  methods,
  open: (id, { id: userId }, send) => ({ id, userId, send, visit: null }),
  ready: ({ lounge }, visitor) => lounge.connections.add(visitor),
  closed(database, visitor) {
    // leaveRoom reads the visit from the visitor itself, so it still works after the connection is
    // removed here. What it then sends goes to the people who remain.
    database.lounge.connections.delete(visitor);
    leaveRoom(database, visitor);
  },
});
