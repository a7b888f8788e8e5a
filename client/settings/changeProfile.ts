import type { ProfileUpdate } from '#contract/people/account.ts';
import { failureText } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';

/** Stores what is new about the user. `otherwise` stands for a failure without words. */
export async function changeProfile(change: ProfileUpdate, otherwise: string): Promise<void> {
  try {
    await useAuth.getState().updateProfile(change);
  } catch (cause) {
    throw new Error(failureText(cause, otherwise), { cause });
  }
}
