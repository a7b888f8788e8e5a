import { together } from '#core/listeners.ts';
import { useRoom } from '#core/navigation/room.ts';
import { desktopBridge } from '#core/platform/desktopBridge.ts';
import { useSettings } from '#core/settings/settings.ts';
import { useCall } from '#voice/stores/call.ts';
import { useVoice } from '#voice/stores/voice.ts';

/** Whether the page can be slowed down while nobody sees it: not while it is needed for a talk or a 3D room. */
const mayRest = () =>
  useSettings.getState().backgroundPowerSave &&
  useVoice.getState().channelId === null &&
  useCall.getState().status === 'idle' &&
  useRoom.getState().room === null;

/** Keeps the desktop application told of it. Gives the function that ends it. */
export function installBackgroundPowerSave(): () => void {
  const { performance } = desktopBridge();
  if (!performance?.setBackgroundThrottling) return () => undefined;
  let told: boolean | undefined;
  const tell = (rests: boolean) => {
    if (rests === told) return;
    told = rests;
    performance.setBackgroundThrottling?.(rests);
  };
  const look = () => tell(mayRest());
  look();
  return together([
    ...[useSettings, useVoice, useCall, useRoom].map(store => store.subscribe(look)),
    () => tell(false),
  ]);
}
