import { getAuthenticatorCode } from '../../../localserver/testPerson.ts';
import type { AdminCall } from '../session/adminSession.ts';

/** Unlocks the console as the signed-in user, who must own the installation. Returns a function for admin requests. */
export async function getAdminCall(): Promise<AdminCall> {
  const { api } = await import('#core/requests/api.ts');
  const { adminApi } = await import('../adminApi.ts');
  const { secret } = await api.beginMfaSetup();
  await api.completeMfaSetup(getAuthenticatorCode(secret));
  // A code works only once, and the setup has used the current one. This is the next one.
  const { token } = await adminApi.adminUnlock(
    'porch-light',
    getAuthenticatorCode(secret, Date.now() + 30_000),
  );
  return call => call(token);
}
