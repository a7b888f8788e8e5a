/*
 * Guards the merged endpoint table against clashes, which spreading several tables into one object
 * would hide: a later name silently replaces an earlier one, and two names can share one address.
 */
import { expect, test } from 'vitest';
import { allEndpoints } from './allEndpoints.ts';

test('endpoint names are unique', () => {
  const files = import.meta.glob<Readonly<Record<string, object>>>('./*/*.ts', { eager: true });
  const tables = Object.values(files)
    .flatMap(file => Object.entries(file))
    .filter(([name]) => name.endsWith('Endpoints'));
  // Holds the endpoint objects themselves, so a replaced one is noticed although its name still
  // exists.
  const all = new Set<unknown>(Object.values(allEndpoints));
  const endpoints = tables.flatMap(([, table]) => Object.entries(table));
  // An endpoint is missing if another one with the same name has replaced it.
  expect(endpoints.filter(([, endpoint]) => !all.has(endpoint)).map(([name]) => name)).toEqual([]);
});

test('endpoint addresses are unique', () => {
  // Parameter names don't tell addresses apart: `/a/{x}` and `/a/{y}` both become `/a/{}`.
  const addresses = Object.values(allEndpoints).map(
    ({ method, path }) => `${method} ${path.replace(/\{\w+\}/g, '{}')}`,
  );
  expect(addresses.filter((address, at) => addresses.indexOf(address) !== at)).toEqual([]);
});
