import type { PresenceHubMethods } from '../../contract/people/presence.ts';
import { oneOf } from '../checks.ts';
import type { House } from '../house.ts';
import type { Connection } from '../hub.ts';
import { type HubMethods, hubMethod } from '../hubMethods.ts';

function onlineIds({ hub }: House): string[] {
  return [...new Set([...hub.connections].map(({ userId }) => userId))];
}

function presenceLists(house: House) {
  const online = onlineIds(house);
  return {
    online,
    dnd: online.filter(id => house.accounts.get(id)?.profile.status === 'dnd'),
  };
}

/** Tells one connection everything about who is here. */
export function tellWholePresence(house: House, { tell }: Connection) {
  const { online, dnd } = presenceLists(house);
  tell('PresenceChanged', online);
  tell('DndChanged', dnd);
}

/** Tells everyone who is here now. */
export function tellPresence(house: House) {
  for (const connection of house.hub.connections) tellWholePresence(house, connection);
}

export const presenceMethods = {
  RequestPresence: hubMethod([], ({ house, connection }) => tellWholePresence(house, connection)),
  SetStatus: hubMethod([oneOf('online', 'idle', 'dnd')], ({ house, user }, status) => {
    user.profile = { ...user.profile, status };
    tellPresence(house);
  }),
} satisfies HubMethods<PresenceHubMethods>;
