import { getAuthenticatorCode } from '../../../localserver/testPerson.ts';
import type { AdminCall } from '../session/adminSession.ts';

/** Unlocks the console as the signed-in user, who must own the installation. Returns a function for admin requests. */
export async function getAdminCall(): Promise<AdminCall> {
  const { api } = await import('#core/requests/api.ts');
  const { adminApi } = await import('../adminApi.ts');
  const { secret } = await api.beginMfaSetup();
  await api.completeMfaSetup(getAuthenticatorCode(secret));
  // Each code works only once, and the setup has already used the current one, so use the next.
  const { token } = await adminApi.adminUnlock(
    'porch-light',
    getAuthenticatorCode(secret, Date.now() + 30_000),
  );
  return call => call(token);
}
