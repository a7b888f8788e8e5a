import { combineStops } from '#core/listeners.ts';
import { useSocial } from '#core/messages/social.ts';
import { useDenVisit } from '#core/navigation/denVisit.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { useRoom } from '#core/navigation/room.ts';
import { NARROW_SCREEN } from '#core/page/widths.ts';
import { subscribeWindowEvent } from '#core/page/windowEvents.ts';
import { hasBackButton, isEasilyClosed } from '#core/platform/platform.ts';
import { warnBeforeUnload } from '#core/platform/reloadApp.ts';
import { pressBackInside, stepBackInLayer } from '#ui/layers/layerStack.ts';
import { toggleFullscreen } from '#voice/fullscreen.ts';
import { isCallCovering, useCall } from '#voice/stores/call.ts';
import { isTalking } from '#voice/stores/talkOf.ts';

/** Goes one step back towards the list of conversations, where everyone starts. Returns false if it is already open. */
function stepBack(): boolean {
  // In full screen or with a dialog open, the press is not meant for what is behind.
  if (toggleFullscreen(null) || stepBackInLayer()) return true;
  const call = useCall.getState();
  if (isCallCovering(call)) {
    // On phones, the chat covers the call.
    if (call.showChat) call.toggleChat();
    else call.setDocked(true);
    return true;
  }
  if (pressBackInside(document)) return true;
  const { serverRoomId, closeServer } = useRoom.getState();
  if (serverRoomId || useDenVisit.getState().open) {
    // Only closes 3D rooms of voice channels. A den stays open, because closing it would end the talk.
    closeServer();
    return true;
  }
  const { homeView, mobileDetail, section } = useNavigation.getState();
  const { activeId, selectConvo } = useSocial.getState();
  // Computers show the list and a page of Home side by side.
  const isElsewhere = matchMedia(NARROW_SCREEN).matches
    ? mobileDetail
    : activeId !== null || section !== 'hub';
  if (homeView && !isElsewhere) return false;
  // From a server's channel, the next step back is the list.
  useNavigation.setState({ homeView: true, section: 'hub', mobileDetail: false });
  void selectConvo(null);
  return true;
}

/** Makes the back button close what is open before it leaves the app. Returns a function that stops it. */
export function followBack(): () => void {
  // Leaving the page would end a talk. So Back never leaves the app during a talk, and the browser asks first if
  // it may have been a mistake.
  const keepsPageOpen = () => hasBackButton() && isTalking();
  // Repeated quick presses of Back can be faster than the code that adds a history entry again. Only then is the page at
  // an entry without a state.
  const mayBeMistake = () => keepsPageOpen() && (isEasilyClosed() || history.state === null);
  const stop = subscribeWindowEvent('quorvel:back', event => {
    if (stepBack() || keepsPageOpen()) event.preventDefault();
  });
  return combineStops([stop, warnBeforeUnload(mayBeMistake)]);
}
