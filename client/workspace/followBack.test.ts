// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { useDenVisit } from '#core/navigation/denVisit.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { useRoom } from '#core/navigation/room.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { addLayer } from '#ui/layers/layerStack.ts';
import { useCall } from '#voice/stores/call.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { followBack } from './followBack.ts';

/**
 * `followBack` prevents the event's default when it has handled the press. True therefore means
 * that Back was used up inside the app, and false that it would leave it.
 */
const pressBack = () => !emitWindowEvent('quorvel:back');

test('the back button closes what is on top, then opens the list of conversations, and only then leaves the app', () => {
  const end = followBack();
  const { showChannel, openDrawer, closeDrawers } = useNavigation.getState();
  showChannel('sofa');
  openDrawer('members');
  // Stands in for the layer that an open drawer adds, since no drawer is rendered here. It removes
  // itself on closing, so the next press reaches the navigation.
  const remove = addLayer({
    panel: document.body,
    openers: [],
    onKey: vi.fn(),
    onClose() {
      closeDrawers();
      remove();
    },
  });

  expect(pressBack()).toBe(true);
  expect(useNavigation.getState()).toMatchObject({ drawer: null, homeView: false });
  expect(pressBack()).toBe(true);
  expect(useNavigation.getState()).toMatchObject({ homeView: true, mobileDetail: false });
  expect(pressBack()).toBe(false);
  // Another section counts as a step away from the list only on wide screens, so this part relies
  // on the test window not matching `NARROW_SCREEN`.
  useNavigation.setState({ section: 'games' });
  expect(pressBack()).toBe(true);
  expect(pressBack()).toBe(false);
  end();
  // The same state was handled a moment ago. Now nothing listens, so the press goes through.
  useNavigation.setState({ section: 'games' });
  expect(pressBack()).toBe(false);
});

test('the back button leaves a 3D room, but not a den, because that would end the talk, and presses no button behind the room', () => {
  const end = followBack();
  useNavigation.getState().showChannel('sofa');
  // Imitates the page behind a room: it is inert, but contains a back button that a careless
  // search would find.
  document.body.innerHTML = '<div inert><button data-back></button></div>';
  const onBehind = vi.fn();
  document.querySelector('button')?.addEventListener('click', onBehind);
  useRoom.setState({ serverRoomId: 'fire' });
  expect(pressBack()).toBe(true);
  expect(useRoom.getState().serverRoomId).toBeNull();
  const den = { id: 'maya', name: 'Maya' };
  useDenVisit.setState({ open: den });
  expect(pressBack()).toBe(true);
  expect(useDenVisit.getState().open).toBe(den);
  // The den used up the press, so the step that would show the list was not reached.
  expect(useNavigation.getState().homeView).toBe(false);
  expect(onBehind).not.toHaveBeenCalled();
  end();
});

test('the back button closes the chat of a call before it makes the call smaller', () => {
  const end = followBack();
  useCall.setState({ status: 'active', docked: false, showChat: true });
  expect(pressBack()).toBe(true);
  expect(useCall.getState()).toMatchObject({ docked: false, showChat: false });
  expect(pressBack()).toBe(true);
  expect(useCall.getState().docked).toBe(true);
  // The stores are imported once for the whole file, so an active call would carry over into the
  // next test.
  useCall.setState({ status: 'idle' });
  end();
});

test('on a computer, the browser only asks before ending a talk if the user may have pressed Back too often', () => {
  const end = followBack();
  // `dispatchEvent` returns false if a listener prevented the default, which is how a page makes
  // the browser ask.
  const isAsked = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(isAsked()).toBe(false);
  // A voice channel is enough to count as a talk. The history has no state yet, which is the sign
  // of too many presses.
  useVoice.setState({ channelId: 'fire' });
  expect(isAsked()).toBe(true);
  // If there is still a history entry, the user hasn't pressed Back too often: the window is being closed or reloaded.
  history.pushState('spare', '');
  expect(isAsked()).toBe(false);
  end();
});
