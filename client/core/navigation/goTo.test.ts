// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import type { Channel, Server } from '#contract/places/servers.ts';
import { useServerLists } from '../servers/serverLists.ts';
import { useServers } from '../servers/servers.ts';
import { navigateTo } from './goTo.ts';
import { useNavigation } from './navigation.ts';

const channel = (id: string) => ({ id, type: 'Text' }) as Channel;

test('a notification of a deleted channel leads to the first one of its server', () => {
  useServers.setState({ servers: [{ id: 'porch' } as Server], currentId: 'porch', loaded: true });
  const porch = { channels: [channel('sofa'), channel('kitchen')], categories: [], members: [] };
  useServerLists.setState({ byServer: { porch } });

  navigateTo({ type: 'channel', serverId: 'porch', channelId: 'kitchen' });
  expect(useNavigation.getState().selectedChannelId).toBe('kitchen');
  navigateTo({ type: 'channel', serverId: 'porch', channelId: 'gone' });
  expect(useNavigation.getState().selectedChannelId).toBe('sofa');
});
