// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { click, fill, render, unmount, waitForText } from '#core/testing/screen.ts';
import { stepBackInLayer } from '#ui/layers/layerStack.ts';
import { EventWizard } from './EventWizard.tsx';

afterEach(unmount);

const onCancel = vi.fn();

const Wizard = () => (
  <EventWizard
    serverId="porch"
    voiceChannels={[{ id: 'sofa', name: 'Sofa' }]}
    onCancel={onCancel}
    onCreated={vi.fn()}
  />
);

test('keeps a half-written event when its dialog closes, until the user cancels it', async () => {
  const nameShown = async () => {
    render(Wizard);
    await click('Next');
    await waitForText('Event Topic');
    return document.querySelector<HTMLInputElement>('input[maxlength]')?.value;
  };
  expect(await nameShown()).toBe('');
  await fill('Event Topic', 'Soup night');
  unmount();
  expect(await nameShown()).toBe('Soup night');

  // A phone's back button returns to the previous step. On the first step, it closes the dialog without losing anything.
  stepBackInLayer();
  await waitForText('Where is your event?');
  expect(onCancel).not.toHaveBeenCalled();
  stepBackInLayer();
  expect(onCancel).toHaveBeenCalled();
  unmount();
  expect(await nameShown()).toBe('Soup night');
  await click('Cancel');
  unmount();
  expect(await nameShown()).toBe('');
});
