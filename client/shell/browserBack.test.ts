// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { subscribeWindowEvent } from '#core/page/windowEvents.ts';
import { subscribeBrowserBack } from './browserBack.ts';

test('after the back button was pressed, a key press adds no history entry until the page has gone forward again', () => {
  const forward = vi.spyOn(history, 'forward').mockReturnValue();
  // Stands for a part of the app that handles the back event, so the page must stay and go forward
  // again.
  const stopHolding = subscribeWindowEvent('quorvel:back', event => event.preventDefault());
  const stop = subscribeBrowserBack();
  const pressKey = () => {
    const press = new KeyboardEvent('keydown', { key: 'Alt' });
    // Events made by a script are not trusted, and `addSpare` ignores those.
    Object.defineProperty(press, 'isTrusted', { value: true });
    document.dispatchEvent(press);
    return history.state;
  };
  const spare = pressKey();
  expect(spare).not.toBeNull();
  const arriveAt = (state: unknown) => {
    // Sets the state first, because the `popstate` handler reads `history.state` to tell where it
    // has arrived.
    history.replaceState(state, '');
    window.dispatchEvent(new PopStateEvent('popstate'));
  };
  arriveAt(null);
  // The one call to `forward` has started the retry timer, and while that is set, a press leaves
  // the state at null.
  expect([forward.mock.calls.length, pressKey()]).toEqual([1, null]);

  // If the spare entry gets lost later, the next press adds it again.
  arriveAt(spare);
  history.replaceState(null, '');
  expect(pressKey()).toBe(spare);
  stop();
  stopHolding();
});

test('the Back button of a mouse does not close a panel by itself', () => {
  const stop = subscribeBrowserBack();
  const close = vi.fn();
  document.addEventListener('pointerdown', close);
  const press = (button: number) => {
    document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, button }));
    return close.mock.calls.length;
  };
  // Button 3 is stopped at the window, before it reaches the document, so the count stays 0.
  // Button 0 gets through and makes it 1.
  expect([press(3), press(0)]).toEqual([0, 1]);
  document.removeEventListener('pointerdown', close);
  stop();
});
