/*
 * Tests the token store and the saved choices with real files in a temporary folder. A second
 * store on the same file stands for the next run of the program: it sees what was written to disk,
 * but not what the first store kept in memory.
 */
import { mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { accelerationChoice, startupChoice } from './choices.ts';
import { secureStore } from './secureStore.ts';

let dir = '';
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), 'quorvel-desktop-'));
});
afterEach(() => rmSync(dir, { recursive: true }));

/**
 * Reversing a text twice restores it, so one function can both encrypt and decrypt.
 */
const mirrored = (text: string) => [...text].reverse().join('');
const encryption = (isAvailable = true) => ({
  isAvailable: () => isAvailable,
  encrypt: (text: string) => Buffer.from(mirrored(text)),
  decrypt: (data: Buffer) => mirrored(data.toString()),
});

test('keeps tokens encrypted and readable by their owner only, and treats a damaged file as empty', () => {
  const file = join(dir, 'secure-store.json');
  // Others can read this damaged file. Writing into it would keep mode 0o644, so the first `set`
  // has to put a new file in its place.
  writeFileSync(file, '{"half', { mode: 0o644 });
  const store = secureStore(file, encryption());
  expect(store.get('a')).toBeNull();
  store.set('a', 'first secret');
  // Assigning to `__proto__` on a plain object would set its prototype and lose the entry. It
  // survives because the store collects entries in a `Map` and builds the object with
  // `Object.fromEntries`.
  store.set('__proto__', 'second secret');
  expect(readFileSync(file, 'utf8')).not.toContain('secret');
  // The mask drops the file type bits and leaves the permissions.
  expect(statSync(file).mode & 0o777).toBe(0o600);

  const nextRun = secureStore(file, encryption());
  expect(nextRun.get('a')).toBe('first secret');
  nextRun.delete('a');
  expect([nextRun.get('a'), nextRun.get('__proto__')]).toEqual([null, 'second secret']);
});

test('without encryption, keeps a new token in memory only and deletes the stored one', () => {
  const file = join(dir, 'secure-store.json');
  secureStore(file, encryption()).set('a', 'old secret');
  const store = secureStore(file, encryption(false));
  store.set('a', 'new secret');
  expect(store.get('a')).toBe('new secret');
  // If the old token stayed in the file, the next run with encryption would return it instead of
  // null.
  expect(readFileSync(file, 'utf8')).toBe('{}');
  expect(secureStore(file, encryption()).get('a')).toBeNull();
});

test('launch at startup and hardware acceleration stay on until turning them off has been saved', () => {
  const setLoginItem = vi.fn();
  const startup = startupChoice(join(dir, 'startup.json'), { isSupported: true, set: setLoginItem }, () => 7);
  expect(startup.read()).toBe(true);
  expect(startup.write(false)).toBe(false);
  expect(setLoginItem).toHaveBeenLastCalledWith(false);

  const spoilt = join(dir, 'performance.json');
  writeFileSync(spoilt, '{"hardwareAcceleration":"no"}');
  expect(accelerationChoice(spoilt).read()).toBe(true);
  vi.spyOn(console, 'error').mockReturnValue();
  // The folder `missing` doesn't exist, so saving fails. `write` returns the choice that still
  // applies, true, and not the requested false.
  expect(accelerationChoice(join(dir, 'missing/performance.json')).write(false)).toBe(true);
});
