// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { fill, leave, press, see, show } from '#core/testing/screen.ts';
import { stepBackInLayer } from '#ui/layers/layerStack.ts';
import { EventWizard } from './EventWizard.tsx';

afterEach(leave);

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
    show(Wizard);
    await press('Next');
    await see('Event Topic');
    return document.querySelector<HTMLInputElement>('input[maxlength]')?.value;
  };
  expect(await nameShown()).toBe('');
  await fill('Event Topic', 'Soup night');
  leave();
  expect(await nameShown()).toBe('Soup night');

  // A phone's back button goes back one step at a time, then closes the dialog without losing anything.
  stepBackInLayer();
  await see('Where is your event?');
  expect(onCancel).not.toHaveBeenCalled();
  stepBackInLayer();
  expect(onCancel).toHaveBeenCalled();
  leave();
  expect(await nameShown()).toBe('Soup night');
  await press('Cancel');
  leave();
  expect(await nameShown()).toBe('');
});
