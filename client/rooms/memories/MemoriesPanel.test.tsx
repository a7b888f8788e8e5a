// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test } from 'vitest';
import { closePage, intercept, openPage } from '#core/testing/page.ts';
import { click, fill, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import { DEMO_PASSWORD } from '../../../localserver/demoData/addDemoData.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';

const PNG = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
);

let server: LocalServer;
let ownerId: string;

// The login needs a running server and an open page, so the order matters. Each test gets a new
// server, so no photos remain from an earlier one.
beforeEach(async () => {
  server = await startLocalServer({ demo: true });
  openPage(server);
  const { useAuth } = await import('#core/session/auth.ts');
  await useAuth.getState().login('priya', DEMO_PASSWORD);
  // A den is addressed by its owner's ID, so this serves below as both the room and the user.
  ownerId = useAuth.getState().user?.id ?? '';
});
afterEach(async () => {
  unmount();
  await closePage(server);
});

test('a photo whose pinning fails keeps its caption, and can be pinned again', async () => {
  // Lets requests through by default, so that a single one can be made to fail later.
  const photos = intercept(`/api/dens/${ownerId}/photos`, send => send());
  const { MemoriesPanel } = await import('./MemoriesPanel.tsx');
  render(() => (
    <MemoriesPanel
      roomId={ownerId}
      userId={ownerId}
      reloadKey={0}
      takePhoto={async () => new Blob([PNG])}
      onClose={() => undefined}
    />
  ));
  // The space at the start belongs to the button's text, because it follows the icon.
  await click(' Take photo');
  await fill('Caption', 'The first');
  // The list must have loaded as empty, so that the 1 expected later can only come from this
  // photo.
  await waitForText('No photos yet');
  // Rejects as `fetch` does when the network fails, and only once, so the second attempt reaches
  // the server.
  photos.mockImplementationOnce(() => Promise.reject(new TypeError('Failed to fetch')));
  await click('Pin to wall');
  await waitForText('Cannot reach');
  await waitForText('The first');
  await click('Pin to wall');
  await waitForText('Photos on your boards 1');
  // This button returns once the pinned photo is no longer held as the new one. The caption found
  // afterwards is therefore that of the photo on the wall.
  await waitForText('Take photo');
  expect(getScreenText()).toContain('The first');
});
