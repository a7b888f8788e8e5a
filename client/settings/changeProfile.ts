import type { ProfileUpdate } from '#contract/people/account.ts';
import { useAuth } from '#core/session/auth.ts';

/** Stores what is new about the user. Fails with the text to show. */
export async function changeProfile(change: ProfileUpdate, otherwise: string): Promise<void> {
  const { updateProfile, clearError } = useAuth.getState();
  if (await updateProfile(change)) return;
  const text = useAuth.getState().error ?? otherwise;
  // It is shown here, and has no business at the next sign-in.
  clearError();
  throw new Error(text);
}
