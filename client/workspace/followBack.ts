import { together } from '#core/listeners.ts';
import { useSocial } from '#core/messages/social.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { isMobileBrowser, isNative } from '#core/platform/platform.ts';
import { hear, raise } from '#core/windowEvents.ts';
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

/** The state of the spare entry in the browser's history. */
const SPARE = 'quorvel:spare';

/** The back button of a phone's browser takes a page away. This gives it a spare one, so that it steps back in here. */
function hearBrowserBack(): () => void {
  const addSpare = () => {
    if (history.state !== SPARE) history.pushState(SPARE, '');
  };
  const onBack = () => {
    if (raise('quorvel:back')) history.back();
    else addSpare();
  };
  addSpare();
  window.addEventListener('popstate', onBack);
  return () => window.removeEventListener('popstate', onBack);
}

/** Lets the phone's back button leave what is open before it leaves the app. Gives the function that ends it. */
export function followBack(): () => void {
  const stop = hear('quorvel:back', event => {
    if (stepBack()) event.preventDefault();
  });
  return together([stop, isMobileBrowser && !isNative ? hearBrowserBack() : undefined]);
}
