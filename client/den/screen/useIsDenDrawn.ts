import { useEffect, useState } from 'react';
import { has3d } from '#core/platform/has3d.ts';

const LOOK_EVERY_MS = 100;
/** By then the loader goes, whatever is behind it. */
const LOOKS = 200;

/** The scene has the den's textures, and has drawn it. */
function isDrawn(): boolean {
  const canvas = document.querySelector<HTMLElement>('canvas[data-room-theme="Den"]');
  return canvas?.dataset.environment === 'ready' && Number(canvas.dataset.drawCalls) > 0;
}

/** Whether the den can be seen. Where there is no 3D, that need not be waited for. */
export function useIsDenDrawn(): boolean {
  const [isReady, setReady] = useState(() => !has3d());
  useEffect(() => {
    if (isReady) return;
    let looks = 0;
    const timer = setInterval(() => {
      looks += 1;
      if (isDrawn() || looks > LOOKS) setReady(true);
    }, LOOK_EVERY_MS);
    return () => clearInterval(timer);
  }, [isReady]);
  return isReady;
}
