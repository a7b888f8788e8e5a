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

/** Returns the secure store of the desktop app or phone, or the browser's storage. */
function getStore(): SecretStore {
  const { secureStore } = getDesktopBridge();
  if (secureStore) return { ...secureStore, remove: secureStore.delete };
  return isNative ? phoneSecrets : browserStore;
}

/** Tokens that the device refused to store, for example because it is full. They last as long as the page. */
const unstored = new Map<string, string>();

async function read(key: string): Promise<string | null> {
  return unstored.get(key) ?? getStore().get(key);
}

async function write(key: string, value: string): Promise<void> {
  try {
    await getStore().set(key, value);
    unstored.delete(key);
  } catch (failure) {
    console.warn('This device could not store the sign-in, so it ends with the page.', failure);
    unstored.set(key, value);
  }
}

export const readRefreshToken = () => read(REFRESH_TOKEN_KEY);
export const writeRefreshToken = (token: string) => write(REFRESH_TOKEN_KEY, token);
export function clearRefreshToken(): Promise<void> {
  unstored.delete(REFRESH_TOKEN_KEY);
  return getStore().remove(REFRESH_TOKEN_KEY);
}

/** The token that makes this a trusted device, on which a password is enough to sign in. It survives a sign-out. */
export const readTrustedDeviceToken = () => read(TRUSTED_DEVICE_KEY).catch(() => null);
export const writeTrustedDeviceToken = (token: string) => write(TRUSTED_DEVICE_KEY, token);
