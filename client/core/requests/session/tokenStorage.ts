import { getDesktopBridge } from '../../platform/desktopBridge.ts';
import { isNative } from '../../platform/platform.ts';
import { readStored, writeStored } from '../../storage/storage.ts';
import { phoneSecrets, type SecretStore } from './phoneSecrets.ts';

const REFRESH_TOKEN_KEY = 'quorvel.refreshToken';
const TRUSTED_DEVICE_KEY = 'quorvel.trustedDeviceToken';

const browserStore: SecretStore = {
  get: async key => readStored(key),
  set: async (key, value) => localStorage.setItem(key, value),
  remove: async key => writeStored(key, null),
};

/** Chosen anew for each operation: the desktop's store, else the phone's, else the browser's. */
function store(): SecretStore {
  const { secureStore } = getDesktopBridge();
  if (secureStore) return { ...secureStore, remove: secureStore.delete };
  return isNative ? phoneSecrets : browserStore;
}

/** What the device would not store, because it is full or refuses all of it. It lasts as long as the page. */
const unstored = new Map<string, string>();

async function read(key: string): Promise<string | null> {
  return unstored.get(key) ?? store().get(key);
}

async function write(key: string, value: string): Promise<void> {
  try {
    await store().set(key, value);
    unstored.delete(key);
  } catch (failure) {
    console.warn('This device stores no sign-in: it ends with the page.', failure);
    unstored.set(key, value);
  }
}

export const readRefreshToken = () => read(REFRESH_TOKEN_KEY);
export const writeRefreshToken = (token: string) => write(REFRESH_TOKEN_KEY, token);
export function clearRefreshToken(): Promise<void> {
  unstored.delete(REFRESH_TOKEN_KEY);
  return store().remove(REFRESH_TOKEN_KEY);
}

/** Each person who uses this device may have had it trusted. */
const trustedKey = (userName: string) => `${TRUSTED_DEVICE_KEY}:${userName.trim().toLowerCase()}`;

/**
 * It survives sign-out, so that this device stays trusted. One that cannot be read costs no more than a code. Without a
 * name, or for somebody who has none of their own, it is the newest.
 */
export async function readTrustedDeviceToken(userName = ''): Promise<string | null> {
  const readIfAny = (key: string) => read(key).catch(() => null);
  return (await readIfAny(trustedKey(userName))) ?? readIfAny(TRUSTED_DEVICE_KEY);
}
export async function writeTrustedDeviceToken(token: string, userName: string): Promise<void> {
  await write(TRUSTED_DEVICE_KEY, token);
  await write(trustedKey(userName), token);
}
