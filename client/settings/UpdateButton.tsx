/*
 * Renders a button that installs the update through the caller's install. A click first passes the
 * restart to leaveCodes. When that callback runs, wouldLose decides between installing at once and
 * opening RestartDialog, whose confirmation calls the same install.
 */
import { type ComponentProps, useState } from 'react';
import { wouldLose } from '#core/platform/reloadApp.ts';
import type { useAppUpdate } from '#core/platform/useAppUpdate.ts';
import { RestartDialog } from '#parts/RestartDialog.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { leaveCodes } from './account/recoveryCodes.ts';

type UpdateButtonProps = Pick<ReturnType<typeof useAppUpdate>, 'install' | 'isInstalling'> &
  Pick<ComponentProps<typeof Button>, 'kind' | 'size' | 'children'>;

/** Restarts into the new version, and asks first where something would be lost. */
export function UpdateButton({ install, isInstalling, ...button }: UpdateButtonProps) {
  const [isAsking, setIsAsking] = useState(false);
  // wouldLose is called inside the callback, so it judges the page at the moment of leaving, not
  // at render.
  const restart = () => leaveCodes(() => (wouldLose() ? setIsAsking(true) : install()));
  return (
    <>
      <Button {...button} busy={isInstalling && 'Restarting…'} onClick={restart} />
      {isAsking && (
        <RestartDialog
          onClose={() => setIsAsking(false)}
          onConfirm={() => {
            setIsAsking(false);
            install();
          }}
        />
      )}
    </>
  );
}
