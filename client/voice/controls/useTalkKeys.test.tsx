// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { leave, see, show } from '#core/testing/screen.ts';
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

test('single letters steer the talk in sight, and never one behind a dialog', async () => {
  const [toggleMute, toggleCamera] = [vi.fn(), vi.fn()];
  useVoice.setState({ channelId: 'fire', toggleMute, toggleCamera });
  const pressAll = () => {
    for (const key of ['m', 'v']) window.dispatchEvent(new KeyboardEvent('keydown', { key }));
    return [toggleMute, toggleCamera].map(({ mock }) => mock.calls.length);
  };
  show(CoveredStage);
  await see('Settings');
  expect(pressAll()).toEqual([0, 0]);
  show(Stage);
  await see('Fire');
  expect(pressAll()).toEqual([1, 1]);
  leave();
});
