import { combineStops } from '#core/listeners.ts';
import { useRoom } from '#core/navigation/room.ts';
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { useSettings } from '#core/settings/settings.ts';
import { useCall } from '#voice/stores/call.ts';
import { useVoice } from '#voice/stores/voice.ts';

/** Returns true if the page can be throttled while it is hidden. Talks and 3D rooms need it at full speed. */
const canSlowDown = () =>
  useSettings.getState().backgroundPowerSave &&
  useVoice.getState().channelId === null &&
  useCall.getState().status === 'idle' &&
  useRoom.getState().room === null;

/** Lets the desktop app throttle the hidden window whenever possible. Returns a function that stops it. */
export function installBackgroundPowerSave(): () => void {
  const { performance } = getDesktopBridge();
  if (!performance?.setBackgroundThrottling) return () => undefined;
  let lastSent: boolean | undefined;
  const send = (isSlow: boolean) => {
    if (isSlow === lastSent) return;
    lastSent = isSlow;
    performance.setBackgroundThrottling?.(isSlow);
  };
  const check = () => send(canSlowDown());
  check();
  return combineStops([
    ...[useSettings, useVoice, useCall, useRoom].map(store => store.subscribe(check)),
    () => send(false),
  ]);
}
