// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { closePage, openPageOf } from '#core/testing/page.ts';
import { click, findField, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import type { LocalServer } from '../../../localserver/server.ts';

let server: LocalServer;
afterEach(async () => {
  // A mock registered with `doMock` stays until it is removed, and would affect later imports.
  vi.doUnmock('#core/sounds/soundLength.ts');
  unmount();
  await closePage(server);
});

test('keeps the clip that was chosen last, no matter which check finishes first, and none after “Cancel”', async () => {
  server = await openPageOf('maya');
  // Maps a file's name to the function that finishes its check, so the test decides the order.
  const checked = new Map<string, () => void>();
  // Unlike `mock`, `doMock` isn't hoisted and only affects later imports. That is why the
  // soundboard is imported dynamically below.
  vi.doMock('#core/sounds/soundLength.ts', () => ({
    getSoundFileError: ({ name }: File) =>
      new Promise<null>(resolve => checked.set(name, () => resolve(null))),
  }));
  const { api } = await import('#core/requests/api.ts');
  const { id: serverId } = await api.createServer('Porch', '#ff8552');
  const { default: Soundboard } = await import('./Soundboard.tsx');
  render(() => <Soundboard at={document.body} serverId={serverId} userId="maya" onClose={() => undefined} />);
  async function choose(name: string) {
    const field = await findField('Audio clip');
    // Scripts can't freely fill a file input, so its `files` are replaced. Being configurable lets
    // the next call replace them again.
    Object.defineProperty(field, 'files', {
      configurable: true,
      value: [new File(['la'], name, { type: 'audio/mpeg' })],
    });
    field.dispatchEvent(new Event('change', { bubbles: true }));
    // Before this, there is no function in the map that could finish the check.
    await vi.waitFor(() => expect(checked.has(name)).toBe(true));
  }

  await click('+ Add');
  await choose('long.mp3');
  await choose('short.mp3');
  checked.get('short.mp3')?.();
  await waitForText('🎵 short.mp3');
  // The older check finishes last and must not replace the newer clip.
  checked.get('long.mp3')?.();
  await choose('late.mp3');
  expect(getScreenText()).toContain('🎵 short.mp3');

  await click('Cancel');
  await waitForText('No sounds yet.');
  // Finishes after its form has closed; the form opened next must still be empty.
  checked.get('late.mp3')?.();
  await click('+ Add');
  await waitForText('Choose audio clip');
  expect(getScreenText()).not.toContain('🎵');
});
