/*
 * Wraps the browser's full screen and the phone's status bar for React components. Requests to
 * either are started without waiting, and their failures are ignored, so callers learn about full
 * screen from the `fullscreenchange` event rather than from a result.
 */
import { useEffect, useSyncExternalStore } from 'react';
import { ignoreFailure } from '#core/async.ts';
import { isNative } from '#core/platform/platform.ts';

/** Shows an element in full screen, or exits full screen. Returns false if the platform doesn't support it. */
export function toggleFullscreen(element: Element | null): boolean {
  // This comes before the check of `element`, so that leaving full screen also works with null.
  if (document.fullscreenElement) {
    ignoreFailure(document.exitFullscreen(), 'it was left in another way');
    return true;
  }
  if (!element || !document.fullscreenEnabled || !element.requestFullscreen) return false;
  ignoreFailure(
    element.requestFullscreen({ navigationUI: 'hide' }),
    'the platform may refuse, and says so itself',
  );
  // True only means that full screen was requested. The platform may still refuse.
  return true;
}

/**
 * Defined outside the hook so that its identity is stable. React would otherwise subscribe again
 * after each render.
 */
function subscribeFullscreen(callback: () => void) {
  document.addEventListener('fullscreenchange', callback);
  return () => document.removeEventListener('fullscreenchange', callback);
}

export const useIsFullscreen = (): boolean =>
  useSyncExternalStore(subscribeFullscreen, () => document.fullscreenElement !== null);

async function showStatusBar(visible: boolean) {
  const { StatusBar } = await import('@capacitor/status-bar');
  await (visible ? StatusBar.show() : StatusBar.hide());
}

/** Hides the phone's status bar while `active`. */
export function useHideStatusBar(active: boolean): void {
  useEffect(() => {
    if (!isNative || !active) return;
    const why = 'a status bar that stays only covers a corner';
    ignoreFailure(showStatusBar(false), why);
    // Runs when `active` becomes false or the component unmounts, so the bar doesn't stay hidden.
    return () => void ignoreFailure(showStatusBar(true), why);
  }, [active]);
}
