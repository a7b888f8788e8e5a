import type { SpotifyActivity } from '#contract/people/presence.ts';
import { combineStops } from '../../listeners.ts';
import { getDesktopBridge } from '../../platform/desktopBridge.ts';
import { useSettings } from '../../settings/settings.ts';

/**
 * Loads the current value, and calls back with it and with every change. If a change arrives first, the loaded value is
 * ignored. Returns a function that stops it.
 */
function followValue<Value>(
  current: () => Promise<Value>,
  onChanged: (callback: (value: Value) => void) => () => void,
  onValue: (value: Value) => void,
  onError: (error: unknown) => void,
): () => void {
  let isOutdated = false;
  const unsubscribe = onChanged(value => {
    isOutdated = true;
    onValue(value);
  });
  current().then(
    value => isOutdated || onValue(value),
    error => isOutdated || onError(error),
  );
  return () => {
    isOutdated = true;
    unsubscribe();
  };
}

type Listener = {
  game(name: string | null): void;
  track(track: SpotifyActivity | null): void;
  gameFailed(error: unknown): void;
  trackFailed(error: unknown): void;
};

/**
 * Lets the desktop program detect games and music, as often as the user has chosen. Browsers and phones can't do that.
 * Returns a function that stops it.
 */
export function detectActivity(listener: Listener): () => void {
  const { activity } = getDesktopBridge();
  if (!activity) return () => undefined;

  function applyScanInterval() {
    const seconds = useSettings.getState().activityScanSeconds;
    activity?.enable(seconds !== 0);
    if (seconds !== 0) activity?.setInterval(seconds);
  }
  applyScanInterval();
  return combineStops([
    useSettings.subscribe((now, before) => {
      if (now.activityScanSeconds !== before.activityScanSeconds) applyScanInterval();
    }),
    followValue(activity.current, activity.onChanged, listener.game, listener.gameFailed),
    followValue(activity.currentSpotify, activity.onSpotifyChanged, listener.track, listener.trackFailed),
    () => activity.enable(false),
  ]);
}
