import { useState } from 'react';
import { wouldLoseData } from '#core/platform/reloadApp.ts';
import { RestartDialog } from '#parts/RestartDialog.tsx';

/** For a button that restarts the app. Asks first if something would be lost. The caller renders `question`. */
export function useRestart(go: () => void) {
  const [isAsking, setIsAsking] = useState(false);
  const restart = () => {
    setIsAsking(false);
    go();
  };
  return {
    restart: () => (wouldLoseData() ? setIsAsking(true) : restart()),
    question: isAsking && <RestartDialog onConfirm={restart} onClose={() => setIsAsking(false)} />,
  };
}
