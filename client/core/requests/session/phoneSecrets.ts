import { once } from '../../async.ts';

/** Storage for long-lived tokens. Rejects if it fails. */
export type SecretStore = {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
};

/** The phone's key store. Loaded on first use, because only the phone app needs it. */
const keyStore = once(async () => {
  const [{ SecureStorage, KeychainAccess }, { Preferences }] = await Promise.all([
    import('@aparajita/capacitor-secure-storage'),
    import('@capacitor/preferences'),
  ]);
  // Readable while the phone is locked: a call continues then, and its connection may need a new token.
  await SecureStorage.setDefaultKeychainAccess(KeychainAccess.afterFirstUnlockThisDeviceOnly);
  return { SecureStorage, Preferences };
});

/**
 * Earlier versions of the phone app stored tokens in the plain preferences. Tokens that are still
 * there move to the key store.
 */
export const phoneSecrets: SecretStore = {
  async get(key) {
    const { SecureStorage, Preferences } = await keyStore();
    const kept = await SecureStorage.getItem(key);
    if (kept !== null) return kept;
    const { value } = await Preferences.get({ key });
    if (value !== null) await phoneSecrets.set(key, value);
    return value;
  },
  async set(key, value) {
    const { SecureStorage, Preferences } = await keyStore();
    await SecureStorage.setItem(key, value);
    await Preferences.remove({ key });
  },
  async remove(key) {
    const { SecureStorage, Preferences } = await keyStore();
    await SecureStorage.removeItem(key);
    await Preferences.remove({ key });
  },
};
