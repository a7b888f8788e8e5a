import { together } from '#core/listeners.ts';
import { useSocial } from '#core/messages/social.ts';
import { useDenVisit } from '#core/navigation/denVisit.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { useRoom } from '#core/navigation/room.ts';
import { hasBackButton, isEndedBySlips } from '#core/platform/platform.ts';
import { askBeforeUnload } from '#core/platform/reloadApp.ts';
import { NARROW_SCREEN } from '#core/widths.ts';
import { hear } from '#core/windowEvents.ts';
import { pressBackInside, stepBackInLayer } from '#ui/layers/layerStack.ts';
import { toggleFullscreen } from '#voice/fullscreen.ts';
import { isCallCovering, useCall } from '#voice/stores/call.ts';
import { isTalking } from '#voice/stores/own/isTalking.ts';

/** One step back towards the list of conversations, where everybody arrives. False when already there. */
function stepBack(): boolean {
  // What lies behind a full screen is not what the press is meant for.
  if (toggleFullscreen(null) || stepBackInLayer()) return true;
  if (isCallCovering(useCall.getState())) {
    useCall.getState().setDocked(true);
    return true;
  }
  if (pressBackInside(document)) return true;
  const { serverRoom, closeServer } = useRoom.getState();
  if (serverRoom || useDenVisit.getState().open) {
    // A den stays open: its talk would end with it.
    closeServer();
    return true;
  }
  const { homeView, mobileDetail, section } = useNavigation.getState();
  const { activeId, selectConvo } = useSocial.getState();
  // Beside the list, computers show a page of Home.
  const isElsewhere = matchMedia(NARROW_SCREEN).matches
    ? mobileDetail
    : activeId !== null || section !== 'hub';
  if (homeView && !isElsewhere) return false;
  // A server's channel gives way to the list, too.
  useNavigation.setState({ homeView: true, section: 'hub', mobileDetail: false });
  void selectConvo(null);
  return true;
}

/** Lets the back button leave what is open before it leaves the app. Gives the function that ends it. */
export function followBack(): () => void {
  // Where a browser's page goes, a talk ends: then nothing leads out, and the browser asks where that may be a slip.
  const isHeld = () => hasBackButton() && isTalking();
  // Pressed again and again, "Back" is faster than the way forward. Only there does the page stand at an entry without a state.
  const isSlip = () => isHeld() && (isEndedBySlips() || history.state === null);
  const stop = hear('quorvel:back', event => {
    if (stepBack() || isHeld()) event.preventDefault();
  });
  return together([stop, askBeforeUnload(isSlip)]);
}
