import type { ProfileUpdate } from '#contract/people/account.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';

/** Saves changes to the user's profile. Rejects with the failure's own text, or with `errorText` if it has none. */
export async function changeProfile(change: ProfileUpdate, errorText: string): Promise<void> {
  try {
    await useAuth.getState().updateProfile(change);
  } catch (cause) {
    throw new Error(getFailureText(cause, errorText), { cause });
  }
}
