// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { fill, leave, press, see, show } from '#core/testing/screen.ts';
import { EventWizard } from './EventWizard.tsx';

afterEach(leave);

const Wizard = () => (
  <EventWizard
    serverId="porch"
    voiceChannels={[{ id: 'sofa', name: 'Sofa' }]}
    onCancel={vi.fn()}
    onCreated={vi.fn()}
  />
);

test('whoever is led away from a half-written event finds it again, until they cancel it', async () => {
  // Nothing stays to fade out.
  document.documentElement.dataset.motion = 'reduce';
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
  await press('Cancel');
  leave();
  expect(await nameShown()).toBe('');
});
