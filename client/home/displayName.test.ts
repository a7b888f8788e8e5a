/*
 * Checks that a nickname is trimmed, and that a blank or null one gives way to the name.
 */
import { expect, test } from 'vitest';
import { displayNameOf } from './displayName.ts';

test('a nickname of blanks is none', () => {
  expect([displayNameOf('Sam', ' Sammy '), displayNameOf('Sam', '  '), displayNameOf('Sam', null)]).toEqual([
    'Sammy',
    'Sam',
    'Sam',
  ]);
});
