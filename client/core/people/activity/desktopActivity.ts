import type { SpotifyActivity } from '#contract/people/presence.ts';
import { combineStops } from '../../listeners.ts';
import { getDesktopBridge } from '../../platform/desktopBridge.ts';
import { useSettings } from '../../settings/settings.ts';

/**
 * Hears every change of a value, and first asks for it as it is now: that answer no longer counts once a change has
 * come. Gives the function that ends it.
 */
function follow<Value>(
  current: () => Promise<Value>,
  onChanged: (callback: (value: Value) => void) => () => void,
  hear: (value: Value) => void,
  fail: (error: unknown) => void,
): () => void {
  let isAnswered = false;
  const stop = onChanged(value => {
    isAnswered = true;
    hear(value);
  });
  current().then(
    value => isAnswered || hear(value),
    error => isAnswered || fail(error),
  );
  return () => {
    isAnswered = true;
    stop();
  };
}

type Listener = {
  game(name: string | null): void;
  track(track: SpotifyActivity | null): void;
  gameFailed(error: unknown): void;
  trackFailed(error: unknown): void;
};

/**
 * Has the desktop application look for games and music, as often as the user wants it. Browsers and phones cannot.
 * Gives the function that ends it.
 */
export function detectActivity(listener: Listener): () => void {
  const { activity } = getDesktopBridge();
  if (!activity) return () => undefined;

  function scanAsChosen() {
    const seconds = useSettings.getState().activityScanSeconds;
    activity?.enable(seconds !== 0);
    if (seconds !== 0) activity?.setInterval(seconds);
  }
  scanAsChosen();
  return combineStops([
    useSettings.subscribe((now, before) => {
      if (now.activityScanSeconds !== before.activityScanSeconds) scanAsChosen();
    }),
    follow(activity.current, activity.onChanged, listener.game, listener.gameFailed),
    follow(activity.currentSpotify, activity.onSpotifyChanged, listener.track, listener.trackFailed),
    () => activity.enable(false),
  ]);
}
