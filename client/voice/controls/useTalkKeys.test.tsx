// @vitest-environment happy-dom
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { render, unmount, waitForText } from '#core/testing/screen.ts';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { useVoice } from '../stores/voice.ts';
import { useTalkKeys } from './useTalkKeys.ts';

function Stage() {
  useTalkKeys('voice');
  return <p>Fire</p>;
}
const CoveredStage = () => (
  <>
    <Stage />
    <Dialog title="Settings" onClose={() => undefined} />
  </>
);

function Chat() {
  const [isOpen, setOpen] = useState(true);
  return (
    isOpen && (
      <p data-conversation onPointerUp={() => setOpen(false)}>
        Who has the recipe?
      </p>
    )
  );
}

afterEach(unmount);

test('single letters control the visible talk, but not one behind a dialog', async () => {
  const [toggleMute, toggleCamera] = [vi.fn(), vi.fn()];
  useVoice.setState({ channelId: 'fire', toggleMute, toggleCamera });
  const pressAll = () => {
    // The second key is V on a Greek keyboard.
    for (const key of [{ key: 'm' }, { key: 'ω', code: 'KeyV' }])
      window.dispatchEvent(new KeyboardEvent('keydown', key));
    return [toggleMute, toggleCamera].map(({ mock }) => mock.calls.length);
  };
  render(CoveredStage);
  await waitForText('Settings');
  expect(pressAll()).toEqual([0, 0]);
  render(Stage);
  await waitForText('Fire');
  // Muting happens immediately. Turning on the camera waits, because the letter may be the start of a word.
  expect(pressAll()).toEqual([1, 0]);
  await expect.poll(() => toggleCamera.mock.calls.length).toBe(1);
});

test('letters do not control the talk after a click in the conversation next to it, until the user clicks elsewhere or presses Tab', async () => {
  const toggleMute = vi.fn();
  useVoice.setState({ channelId: 'fire', toggleMute });
  render(() => (
    <>
      <Stage />
      <Chat />
      <div className="overlay">Copy text</div>
    </>
  ));
  await waitForText('Fire');
  const after = (press: string) => {
    toggleMute.mockClear();
    const pressed = document.querySelector(press);
    if (pressed) pressed.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
    else window.dispatchEvent(new KeyboardEvent('keydown', { key: press }));
    window.dispatchEvent(new KeyboardEvent('keydown', { key: 'm' }));
    return toggleMute.mock.calls.length;
  };
  expect(['[data-conversation]', '.overlay', 'Tab', '[data-conversation]', 'body'].map(after)).toEqual([
    0, 0, 1, 0, 1,
  ]);

  after('[data-conversation]');
  document
    .querySelector('[data-conversation]')
    ?.dispatchEvent(new PointerEvent('pointerup', { bubbles: true }));
  await expect.poll(() => document.querySelector('[data-conversation]')).toBeNull();
  expect(after('Shift'), 'after that click has closed the conversation').toBe(1);
});
