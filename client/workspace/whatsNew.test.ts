// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { renderHook } from '#core/testing/renderHook.ts';
import { useWhatsNew } from './whatsNew.ts';

const start = () => renderHook(useWhatsNew).current;

test('release notes open after an update until they are closed, and never for somebody new', () => {
  localStorage.clear();
  expect(start()().open).toBe(false);
  expect(start()().open).toBe(false);

  localStorage.setItem('quorvel:whatsnew:seen', '0.1.154');
  expect(start()().open).toBe(true);
  const updated = start();
  expect(updated().open).toBe(true);
  act(() => updated().close());
  expect(updated().open).toBe(false);

  const later = start();
  expect(later().open).toBe(false);
  act(() => later().show());
  expect(later().open).toBe(true);
});
