// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import type { Channel, Server } from '#contract/places/servers.ts';
import { usePresence } from '../people/presence.ts';
import { renderHook } from '../testing/renderHook.ts';
import { occupiedVoiceChannels, useLiveRooms } from './liveRooms.ts';
import { useServerLists } from './serverLists.ts';
import { useServers } from './servers.ts';

/**
 * The name doubles as the id, so the presence records below can use readable keys. The cast leaves
 * out fields that the sorting doesn't read.
 */
const channel = (name: string, type: Channel['type'] = 'Voice') => ({ id: name, name, type }) as Channel;
const server = (id: string) => ({ id, name: id }) as Server;

// Hall has three people and comes first. Attic and zoo have two each, so the name decides. The
// others drop out: nobody is in "empty", "general" is a text channel, and "left" isn't among the
// servers. "new" has no lists yet and adds nothing.
test('sorts rooms by the number of people in them, then by name', () => {
  const lists = {
    home: { channels: [channel('zoo'), channel('empty'), channel('general', 'Text')] },
    club: { channels: [channel('attic'), channel('hall')] },
    left: { channels: [channel('old')] },
  };
  const presence = { zoo: ['a', 'b'], attic: ['c', 'd'], hall: ['e', 'f', 'g'], general: ['h'], old: ['i'] };
  const servers = [server('home'), server('club'), server('new')];
  const lounge = { hall: new Set(['e', 'f']) };
  const rooms = occupiedVoiceChannels({ presence, lounge, servers, lists });
  expect(rooms.map(room => [room.channel.name, room.server.name, room.in3d])).toEqual([
    ['hall', 'club', 2],
    ['attic', 'club', 0],
    ['zoo', 'home', 0],
  ]);
});

test('keeps the known rooms while the channels of a new server load', () => {
  usePresence.setState({ online: new Set(['sam']) });
  useServers.setState({ servers: [server('home')], loaded: true });
  const view = renderHook(useLiveRooms);
  // The channels of "home" are still missing, so the answer is unknown rather than empty.
  expect(view.current()).toBeUndefined();
  act(() => useServerLists.setState({ byServer: { home: { channels: [] } } }));
  expect(view.current()).toEqual([]);
  act(() => useServers.setState({ servers: [server('home'), server('new')] }));
  // The channels of "new" are missing now, yet the hook remembers that everything was known once
  // and doesn't go back to undefined.
  expect(view.current()).toEqual([]);
});
