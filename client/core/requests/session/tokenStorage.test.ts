// @vitest-environment happy-dom
import { Preferences } from '@capacitor/preferences';
import { afterEach, expect, test, vi } from 'vitest';
import { phoneSecrets } from './phoneSecrets.ts';
import { clearRefreshToken, readRefreshToken, writeRefreshToken } from './tokenStorage.ts';

// The second test's preferences also live in localStorage in a browser environment, so clearing it
// keeps tokens from leaking between tests.
afterEach(() => {
  vi.unstubAllGlobals();
  localStorage.clear();
});

test('on the desktop, stores tokens only in the secure store', async () => {
  const kept = new Map<string, string>();
  const secureStore = {
    // A Map returns undefined for an absent key, while the token readers report a missing token as
    // null.
    get: async (key: string) => kept.get(key) ?? null,
    set: async (key: string, value: string) => kept.set(key, value),
    delete: async (key: string) => kept.delete(key),
  };
  // Must precede the first write, because tokenStorage picks its store anew on every call.
  vi.stubGlobal('quorvel', { secureStore });
  await writeRefreshToken('r1');
  expect([await readRefreshToken(), localStorage.length]).toEqual(['r1', 0]);
  await clearRefreshToken();
  expect([await readRefreshToken(), kept.size]).toEqual([null, 0]);
});

test("moves a token from the plain preferences of an earlier phone app to the phone's key store", async () => {
  const key = 'quorvel.refreshToken';
  await Preferences.set({ key, value: 'r1' });
  expect(await phoneSecrets.get(key)).toBe('r1');
  expect(await Preferences.get({ key })).toEqual({ value: null });
  // The plain copy is gone by now, so this second read can only be answered from the key store.
  expect(await phoneSecrets.get(key)).toBe('r1');
  await phoneSecrets.remove(key);
  expect(await phoneSecrets.get(key)).toBeNull();
});
