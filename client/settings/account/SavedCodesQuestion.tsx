import { useEffect } from 'react';
import { ConfirmDialog } from '#ui/layers/ConfirmDialog.tsx';
import { showUnseenCodes, useRecoveryCodes } from './recoveryCodes.ts';

/** Asks whether the recovery codes are saved, before `confirmCodesThen` continues. Rendered inside the open settings. */
export function SavedCodesQuestion({ onReturn }: { /** Goes back to the codes. */ onReturn(): void }) {
  const leaving = useRecoveryCodes(codes => codes.leaving);
  // Something else may close the settings without asking, such as a notification that opens another screen. Then a toast
  // reminds the user of the codes.
  useEffect(
    () => () => {
      useRecoveryCodes.setState({ leaving: null });
      showUnseenCodes();
    },
    [],
  );
  return (
    leaving && (
      <ConfirmDialog
        title="Have you saved your recovery codes?"
        confirm="I saved them"
        cancel="Not yet"
        onClose={() => {
          useRecoveryCodes.setState({ leaving: null });
          onReturn();
        }}
        onConfirm={() => {
          useRecoveryCodes.setState({ shown: null, leaving: null });
          leaving();
        }}
      >
        You won't see them again. Without them, you can't sign in if you lose your phone.
      </ConfirmDialog>
    )
  );
}
