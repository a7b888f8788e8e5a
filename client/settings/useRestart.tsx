import { useState } from 'react';
import { wouldLose } from '#core/platform/reloadApp.ts';
import { RestartDialog } from '#parts/RestartDialog.tsx';
import { leaveCodes } from './account/recoveryCodes.ts';

/** For a button that restarts the program at once: it asks first where something would be lost. */
export function useRestart(go: () => void) {
  const [isAsking, setIsAsking] = useState(false);
  const restart = () => {
    setIsAsking(false);
    go();
  };
  return {
    restart: () => leaveCodes(() => (wouldLose() ? setIsAsking(true) : restart())),
    question: isAsking && <RestartDialog onConfirm={restart} onClose={() => setIsAsking(false)} />,
  };
}
