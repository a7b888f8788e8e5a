// @vitest-environment happy-dom
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { closePage, intercept, openPage } from '#core/testing/page.ts';
import { click, fill, findField, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import { DEMO_PASSWORD } from '../../../localserver/demoData/addDemoData.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';

const PNG = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
);

let server: LocalServer;
let ownerId: string;

beforeEach(async () => {
  server = await startLocalServer({ demo: true });
  openPage(server);
  const { useAuth } = await import('#core/session/auth.ts');
  await useAuth.getState().login('priya', DEMO_PASSWORD);
  ownerId = useAuth.getState().user?.id ?? '';
});
afterEach(async () => {
  unmount();
  await closePage(server);
});

test('keeps unsent captions while the panel is closed, and while another photo is being pinned', async () => {
  const { MemoriesPanel } = await import('./MemoriesPanel.tsx');
  let takeOneMore: () => void = () => undefined;
  render(() => {
    const [isOpen, setOpen] = useState(true);
    const [photosDue, setPhotosDue] = useState(0);
    takeOneMore = () => setPhotosDue(due => due + 1);
    if (!isOpen)
      return (
        <button type="button" onClick={() => setOpen(true)}>
          Open
        </button>
      );
    return (
      <MemoriesPanel
        roomId={ownerId}
        userId={ownerId}
        reloadKey={0}
        takePhoto={async () => new Blob([PNG])}
        photosDue={photosDue}
        onClose={() => {
          setOpen(false);
          setPhotosDue(0);
        }}
      />
    );
  });
  await click(' Take photo');
  await fill('Caption', 'The first');
  await click('Close memories');
  await click('Open');
  await waitForText('The first');

  const held: (() => void)[] = [];
  intercept(`/api/dens/${ownerId}/photos`, async send => {
    const answer = await send();
    if (answer.status === 204) await new Promise<void>(resolve => held.push(resolve));
    return answer;
  });
  await click('Pin to wall');
  await vi.waitFor(() => expect(held).toHaveLength(1));
  takeOneMore();
  await vi.waitFor(() => expect(getScreenText()).toContain('Pinning...'));
  // The caption of the first photo is not used for the next one.
  await waitForText('Add a caption');
  await fill('Caption', 'The second');
  expect((await findField('Caption')).readOnly).toBe(false);
  await waitForText('The second');
  held[0]?.();
  await waitForText('Photos on your boards 1');
  // Submits the form, as pressing Enter in the caption does.
  (await findField('Caption')).form?.requestSubmit();
  await vi.waitFor(() => expect(held).toHaveLength(2));
  await click('Close memories');
  held[1]?.();
  await click('Open');
  await waitForText('Photos on your boards 2');
  await waitForText('Take photo');
});
