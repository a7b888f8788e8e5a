import { authenticatorCode } from '../../../localserver/testPerson.ts';
import type { AdminCall } from '../session/adminSession.ts';

/** Calls in the name of the page's user, who owns the installation. */
export async function unlocked(): Promise<AdminCall> {
  const { api } = await import('#core/requests/api.ts');
  const { adminApi } = await import('../adminApi.ts');
  const { secret } = await api.beginMfaSetup();
  await api.completeMfaSetup(authenticatorCode(secret));
  // A code is good for one try.
  const { token } = await adminApi.adminUnlock('porch-light', authenticatorCode(secret, Date.now() + 30_000));
  return call => call(token);
}
