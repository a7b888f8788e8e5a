// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { click, fill, findField, render, unmount, waitForText } from '#core/testing/screen.ts';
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

// Runs through one open dialog, where each `stepBackInLayer` call stands for one press of the back
// button.
test("a phone's back button returns to the previous step, and closes the dialog on the first one", async () => {
  render(Wizard);
  await click('Next');
  await fill('Event Topic', 'Soup night');
  stepBackInLayer();
  await waitForText('Where is your event?');
  // Must be checked before the last step back, because the mock keeps its calls and that step is
  // expected to cancel.
  expect(onCancel).not.toHaveBeenCalled();
  await click('Next');
  // Going back must not clear what was typed into the later step.
  expect((await findField('Event Topic')).value).toBe('Soup night');
  stepBackInLayer();
  await waitForText('Where is your event?');
  stepBackInLayer();
  expect(onCancel).toHaveBeenCalled();
});
