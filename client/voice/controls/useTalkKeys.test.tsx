// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { render, unmount, waitForText } from '#core/testing/screen.ts';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { useVoice } from '../stores/voice.ts';
import { useTalkKeys } from './useTalkKeys.ts';

function Stage() {
  useTalkKeys('voice');
  return <p>Fire</p>;
}
/**
 * The open dialog counts as a layer, which makes the hook return before it looks up the letter.
 */
const CoveredStage = () => (
  <>
    <Stage />
    <Dialog title="Settings" onClose={() => undefined} />
  </>
);

afterEach(unmount);

test('single letters control the visible talk, but not one behind a dialog', async () => {
  const [toggleMute, toggleCamera] = [vi.fn(), vi.fn()];
  // The hook reads its actions from the store at the time of a key press, so replacing them with
  // mocks here is enough to count calls.
  useVoice.setState({ channelId: 'fire', toggleMute, toggleCamera });
  const pressAll = () => {
    // The second key is V on a Greek keyboard.
    for (const key of [{ key: 'Tab' }, { key: 'm' }, { key: 'ω', code: 'KeyV' }])
      window.dispatchEvent(new KeyboardEvent('keydown', { ...key, cancelable: true }));
    // These are totals since the mocks were made, not calls per round. The zeros of the first
    // round are what let the second round expect exactly one mute.
    return [toggleMute, toggleCamera].map(({ mock }) => mock.calls.length);
  };
  render(CoveredStage);
  await waitForText('Settings');
  expect(pressAll()).toEqual([0, 0]);
  render(Stage);
  await waitForText('Fire');
  // Muting happens immediately. Turning on the camera waits, because the letter may be the start of a word.
  expect(pressAll()).toEqual([1, 0]);
  // The camera action runs later, once the letter has turned out not to be typing, so its count
  // has to be polled.
  await expect.poll(() => toggleCamera.mock.calls.length).toBe(1);
});

test('letters typed in the conversation next to the talk do not control it', async () => {
  const toggleMute = vi.fn();
  useVoice.setState({ channelId: 'fire', toggleMute });
  render(() => (
    <>
      <Stage />
      <p data-conversation>Who has the recipe?</p>
    </>
  ));
  await waitForText('Fire');
  for (const [place, times] of [
    ['[data-conversation]', 0],
    ['body', 1],
  ] as const) {
    // The hook listens on the window, so an event sent to an element must bubble to get there. Its
    // target stays that element, which is how the hook can tell a letter in the conversation from
    // the same letter on the body.
    const key = new KeyboardEvent('keydown', { key: 'm', bubbles: true, cancelable: true });
    document.querySelector(place)?.dispatchEvent(key);
    expect(toggleMute).toHaveBeenCalledTimes(times);
  }
});
