/*
 * Logs out at once or after a confirmation. `logOut` awaits the check for unsent content and opens
 * the dialog only if there is some; confirming then calls the same logout of the session store.
 * While nothing is asked, `question` is false and renders nothing.
 */
import { useState } from 'react';
import { useAuth } from '#core/session/auth.ts';
import { wouldDeleteUnsent } from '#core/session/warnBeforeSignOut.ts';
import { ConfirmDialog } from '#ui/layers/ConfirmDialog.tsx';

/** Logs out, but asks first if something unsent would be deleted. The caller renders `question`. */
export function useLogOut() {
  const [isAsking, setIsAsking] = useState(false);
  const logOut = async () => {
    if (await wouldDeleteUnsent()) setIsAsking(true);
    else void useAuth.getState().logout();
  };
  const question = isAsking && (
    <ConfirmDialog
      title="Log out?"
      confirm="Log out"
      danger
      onClose={() => setIsAsking(false)}
      onConfirm={() => void useAuth.getState().logout()}
    >
      Unsent messages and unsaved changes will be deleted.
    </ConfirmDialog>
  );
  return { logOut, question };
}
