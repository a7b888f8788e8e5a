import { together } from '#core/listeners.ts';
import { desktopBridge } from '#core/platform/desktopBridge.ts';
import { useCall } from './call.ts';
import { isTalking } from './own/isTalking.ts';
import { useVoice } from './voice.ts';

/** Keeps the desktop program from restarting for an update while the user talks. Gives the function that ends it. */
export function holdUpdates(): () => void {
  let told = false;
  const tell = (isHeld: boolean) => {
    if (isHeld === told) return;
    told = isHeld;
    desktopBridge().updates?.hold?.(isHeld);
  };
  const look = () => tell(isTalking());
  return together([useVoice.subscribe(look), useCall.subscribe(look), () => tell(false)]);
}
