import { expect, test } from 'vitest';
import { initials, wordInitials } from './initials.ts';

test('faces without a picture show whole characters', () => {
  expect(initials('é')).toBe('É');
  expect(initials('a🦊b')).toBe('A🦊');
  expect(wordInitials('  blue  river stone ')).toBe('BR');
  expect(wordInitials('🦊 fox')).toBe('🦊F');
});
