import { ignoreFailure } from '../async.ts';
import { desktopBridge } from '../platform/desktopBridge.ts';
import { isNative } from '../platform/platform.ts';
import { phoneSecrets, type SecretStore } from './phoneSecrets.ts';

const REFRESH_TOKEN_KEY = 'quorvel.refreshToken';
const TRUSTED_DEVICE_KEY = 'quorvel.trustedDeviceToken';

const browserStore: SecretStore = {
  get: async key => localStorage.getItem(key),
  set: async (key, value) => localStorage.setItem(key, value),
  remove: async key => localStorage.removeItem(key),
};

/** Chosen anew for each operation: the desktop's store, else the phone's, else the browser's. */
function store(): SecretStore {
  const { secureStore } = desktopBridge();
  if (secureStore) return { ...secureStore, remove: secureStore.delete };
  return isNative ? phoneSecrets : browserStore;
}

export const readRefreshToken = () => store().get(REFRESH_TOKEN_KEY);
export const writeRefreshToken = (token: string) => store().set(REFRESH_TOKEN_KEY, token);
export const clearRefreshToken = () => store().remove(REFRESH_TOKEN_KEY);

/** It survives sign-out, so that this device stays trusted. One that cannot be read costs no more than a code. */
export const readTrustedDeviceToken = () =>
  store()
    .get(TRUSTED_DEVICE_KEY)
    .catch(() => null);
export const writeTrustedDeviceToken = (token: string) =>
  ignoreFailure(store().set(TRUSTED_DEVICE_KEY, token), 'the device is asked for a code again');
