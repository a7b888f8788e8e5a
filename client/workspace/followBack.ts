import { together } from '#core/listeners.ts';
import { useSocial } from '#core/messages/social.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { hasBackButton } from '#core/platform/platform.ts';
import { askBeforeUnload } from '#core/platform/reloadApp.ts';
import { hear } from '#core/windowEvents.ts';
import { pressBackInside, stepBackInLayer } from '#ui/layers/layerStack.ts';
import { isCallCovering, useCall } from '#voice/stores/call.ts';
import { isTalking } from '#voice/stores/own/isTalking.ts';

/** One step back towards the list of conversations, where everybody arrives. False when already there. */
function stepBack(): boolean {
  if (stepBackInLayer()) return true;
  if (isCallCovering(useCall.getState())) {
    useCall.getState().setDocked(true);
    return true;
  }
  if (pressBackInside(document)) return true;
  const { homeView, mobileDetail } = useNavigation.getState();
  if (homeView && !mobileDetail) return false;
  // A server's channel gives way to the list, too.
  useNavigation.setState({ homeView: true, mobileDetail: false });
  void useSocial.getState().selectConvo(null);
  return true;
}

/** Lets the phone's back button leave what is open before it leaves the app. Gives the function that ends it. */
export function followBack(): () => void {
  // Where a browser's page goes, a talk ends: then nothing leads out, and the browser asks.
  const isHeld = () => hasBackButton() && isTalking();
  const stop = hear('quorvel:back', event => {
    if (stepBack() || isHeld()) event.preventDefault();
  });
  return together([stop, hasBackButton() ? askBeforeUnload(isTalking) : undefined]);
}
