import { useEffect, useState } from 'react';
import { has3d } from '#core/platform/has3d.ts';

const CHECK_EVERY_MS = 100;
/** After this many checks, the loader is removed whatever is behind it. */
const MAX_CHECKS = 200;

/** True once the scene has loaded the den's textures and drawn it. */
function isDrawn(): boolean {
  const canvas = document.querySelector<HTMLElement>('canvas[data-room-theme="Den"]');
  return canvas?.dataset.environment === 'ready' && Number(canvas.dataset.drawCalls) > 0;
}

/** Returns whether the den is visible. Always true on devices without 3D. */
export function useIsDenDrawn(): boolean {
  const [isReady, setReady] = useState(() => !has3d());
  useEffect(() => {
    if (isReady) return;
    let checks = 0;
    const timer = setInterval(() => {
      checks += 1;
      if (isDrawn() || checks > MAX_CHECKS) setReady(true);
    }, CHECK_EVERY_MS);
    return () => clearInterval(timer);
  }, [isReady]);
  return isReady;
}
