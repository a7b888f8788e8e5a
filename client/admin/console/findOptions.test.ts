/*
 * Pins which queries count as an address, including an IPv4 range but not an IPv6 one.
 */
import { expect, test } from 'vitest';
import { isAddress } from './findOptions.ts';

test.each([
  ['10.0.0.7', true],
  ['10.0.0.0/24', true],
  ['300.1.1.1', true],
  ['fe80::1', true],
  ['::1', true],
  ['2001:db8::/32', false],
  ['10.0.0', false],
  ['cafe', false],
])('recognises %s as an address: %s', (query, expected) => expect(isAddress(query)).toBe(expected));
