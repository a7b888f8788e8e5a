import { useSocial } from '#core/messages/social.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { hear } from '#core/windowEvents.ts';
import { closeNewestLayer } from '#ui/layers/layerStack.ts';
import { isCallCovering, useCall } from '#voice/stores/call.ts';

/** One step back towards the list of conversations, where everybody arrives. False when already there. */
function stepBack(): boolean {
  if (closeNewestLayer()) return true;
  if (isCallCovering(useCall.getState())) {
    useCall.getState().setDocked(true);
    return true;
  }
  const { homeView, mobileDetail } = useNavigation.getState();
  if (homeView && !mobileDetail) return false;
  // A server's channel gives way to the list, too.
  useNavigation.setState({ homeView: true, mobileDetail: false });
  void useSocial.getState().selectConvo(null);
  return true;
}

/** Lets the phone's back button leave what is open before it leaves the app. Gives the function that ends it. */
export function followBack(): () => void {
  return hear('quorvel:back', event => {
    if (stepBack()) event.preventDefault();
  });
}
