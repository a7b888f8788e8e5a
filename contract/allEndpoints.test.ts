import { expect, test } from 'vitest';
import { allEndpoints } from './allEndpoints.ts';
import { endpoints } from './endpoints.ts';
import { adminEndpoints } from './installation/admin.ts';
import { gameEndpoints } from './library/games.ts';
import { watchEndpoints } from './library/watch.ts';
import { denEndpoints } from './places/dens.ts';
import { roomEndpoints } from './places/rooms.ts';

test('endpoint names are unique', () => {
  const tables = [endpoints, denEndpoints, roomEndpoints, watchEndpoints, gameEndpoints, adminEndpoints];
  const names = tables.flatMap(table => Object.keys(table));
  expect(names.filter((name, at) => names.indexOf(name) !== at)).toEqual([]);
});

test('endpoint addresses are unique', () => {
  const addresses = Object.values(allEndpoints).map(
    ({ method, path }) => `${method} ${path.replace(/\{\w+\}/g, '{}')}`,
  );
  expect(addresses.filter((address, at) => addresses.indexOf(address) !== at)).toEqual([]);
});
