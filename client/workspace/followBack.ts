import { together } from '#core/listeners.ts';
import { useSocial } from '#core/messages/social.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { isMobileBrowser, isNative } from '#core/platform/platform.ts';
import { askBeforeUnload } from '#core/platform/reloadApp.ts';
import { hear, raise } from '#core/windowEvents.ts';
import { pressBackInside, stepBackInLayer } from '#ui/layers/layerStack.ts';
import { isCallCovering, useCall } from '#voice/stores/call.ts';
import { isTalking } from '#voice/stores/isTalking.ts';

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

/** The state of the spare entry in the browser's history. */
const SPARE = 'quorvel:spare';

/**
 * The back button of a phone's browser takes a page away. This gives it a spare one, so that it steps back in here. Where
 * the page goes, a talk ends: then nothing leads out, and the browser asks.
 */
function hearBrowserBack(): () => void {
  const addSpare = () => {
    if (history.state !== SPARE) history.pushState(SPARE, '');
  };
  const onBack = () => {
    if (raise('quorvel:back') && !isTalking()) history.back();
    else addSpare();
  };
  addSpare();
  window.addEventListener('popstate', onBack);
  // The way out may have led nowhere: whoever goes on in here needs it again.
  document.addEventListener('click', addSpare, true);
  return together([
    () => window.removeEventListener('popstate', onBack),
    () => document.removeEventListener('click', addSpare, true),
    askBeforeUnload(isTalking),
  ]);
}

/** Lets the phone's back button leave what is open before it leaves the app. Gives the function that ends it. */
export function followBack(): () => void {
  const stop = hear('quorvel:back', event => {
    if (stepBack()) event.preventDefault();
  });
  return together([stop, isMobileBrowser && !isNative ? hearBrowserBack() : undefined]);
}
