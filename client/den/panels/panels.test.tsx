// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PhotoPin } from '#contract/places/denLayout.ts';
import { closePage, intercept, openPage } from '#core/testing/page.ts';
import { click, getScreenText, waitForText } from '#core/testing/screen.ts';
import { DEMO_PASSWORD } from '../../../localserver/demoData/addDemoData.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';

let server: LocalServer;
/** ID of Priya, who is in her own den. */
let ownerId: string;
/**
 * Set before each test. The tests render through it and `afterEach` unmounts through it, so both
 * use the same module instance.
 */
let screen: typeof import('#core/testing/screen.ts');

beforeEach(async () => {
  // Each test gets its own server, because the tests count on an empty guestbook and an empty
  // track list.
  server = await startLocalServer({ demo: true });
  openPage(server);
  // Imported here and not at the top, so that this file asks for them only after `openPage` has
  // run.
  const [{ useAuth }, { startHub }] = await Promise.all([
    import('#core/session/auth.ts'),
    import('#core/hub/chatHub.ts'),
  ]);
  // Must come first: the owner's ID is read from the logged-in user, and the hub starts with that
  // session.
  await useAuth.getState().login('priya', DEMO_PASSWORD);
  ownerId = useAuth.getState().user?.id ?? '';
  await startHub();
  screen = await import('#core/testing/screen.ts');
});
afterEach(async () => {
  // Unmounts before the page closes, so that no component is left running without its server.
  screen.unmount();
  await closePage(server);
});

/**
 * Types into a field that is found by its label, and returns the field so that a test can read it
 * later.
 */
function type(label: string, text: string) {
  const field = document.querySelector<HTMLInputElement>(`input[aria-label="${label}"]`);
  if (!field) throw new Error(`There is no field "${label}".`);
  // React overrides the element's own `value` property. Setting it through the prototype works like typing.
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, text);
  // React listens at the root of the tree, so the event has to bubble up to reach `onChange`.
  field.dispatchEvent(new Event('input', { bubbles: true }));
  return field;
}

test('keeps text that the user types while a note is being sent', async () => {
  const { default: GuestbookDialog } = await import('./guestbook/GuestbookDialog.tsx');
  screen.render(() => <GuestbookDialog ownerId={ownerId} version={0} onClose={() => undefined} />);
  await waitForText('Nothing here yet. Be the first.');
  // Functions that release the held answers. Calling one lets the matching request finish.
  const held: (() => void)[] = [];
  intercept(`/api/dens/${ownerId}/notes`, async send => {
    const answer = await send();
    // Holds back just the answer to the sent note, which has no content. By then the server has
    // handled the request. Other answers, such as the loaded list of notes, pass through at once.
    if (answer.status === 204) await new Promise<void>(resolve => held.push(resolve));
    return answer;
  });
  type('Note', 'First');
  await click('Leave it');
  // Without this wait, the second text could be typed before the first note is on its way, and the
  // test would prove nothing.
  await vi.waitFor(() => expect(held).toHaveLength(1));
  const field = type('Note', 'Second');
  held[0]?.();
  await waitForText('Priya: First');
  // The form may clear the field after sending only if it still holds the sent text.
  expect(field.value).toBe('Second');
});

test('each button removes its own track', async () => {
  const { denApi } = await import('../denApi.ts');
  // Uploads one after another, so that the positions are certain: One is 0, Two is 1 and Three is
  // 2.
  for (const name of ['One', 'Two', 'Three'])
    await denApi.uploadDenTrack(new File(['OggS and then some'], `${name}.ogg`));
  const { default: RecordPlayerDialog } = await import('./music/RecordPlayerDialog.tsx');
  // `version` stays at 0, so the list can't be refreshed through that prop. The dialog has to
  // reload it by itself.
  screen.render(() => <RecordPlayerDialog ownerId={ownerId} owner version={0} onClose={() => undefined} />);
  await click('💿 Uploaded tracks 3');
  // Moves Two from position 1 to 0. A button that still used the old list would now remove Three.
  await click('Remove One');
  // The list is already up to date when the buttons are enabled again, without an event from the room.
  await click('Remove Two');
  await waitForText('💿 Uploaded tracks 1');
  expect(await denApi.denTracks(ownerId)).toEqual([{ title: 'Three' }]);
});

test('if the DJ cannot play a song, the reason stays visible until the user requests another one', async () => {
  const [{ useMusic }, { getHub }] = await Promise.all([
    import('#core/music/music.ts'),
    import('#core/hub/chatHub.ts'),
  ]);
  // Starts the music store, which the dialog reads for the current track and for errors. The
  // returned function stops it again.
  const stop = useMusic.getState().start();
  // The den's voice channel has the ID of its owner.
  await getHub().invoke('JoinVoice', ownerId);
  const { default: RecordPlayerDialog } = await import('./music/RecordPlayerDialog.tsx');
  screen.render(() => <RecordPlayerDialog ownerId={ownerId} owner version={0} onClose={() => undefined} />);
  await waitForText('Pick something to play for everyone in the room.');
  type('Song name or link', 'http://192.168.0.1/admin');
  await click('Play');
  await waitForText("I can't play that link.");
  // The new request is later than the first failure, and `useDj` hides errors that are older than
  // the last request.
  type('Song name or link', 'Slow Tide');
  await click('Play');
  // The absence of the old message is checked only after this, when the second request has visibly
  // taken effect.
  await waitForText('Now playing: Slow Tide');
  expect(getScreenText()).not.toContain("I can't play that link.");
  stop();
});

test('only the owner can reorder photos, and sees an error message if that fails', async () => {
  const pins: PhotoPin[] = ['a', 'b'].map(letter => ({
    imageUrl: `/api/uploads/${letter.repeat(32)}.png`,
    caption: letter,
  }));
  const { default: PhotoBoardViewer } = await import('./board/PhotoBoardViewer.tsx');
  // Fails every time, so the viewer has to show the message of the error.
  const onMove = vi.fn(async () => {
    throw new Error('Not now.');
  });
  const onClose = () => undefined;
  screen.render(() => <PhotoBoardViewer pins={pins} owner onMove={onMove} onClose={onClose} />);
  await click('Move photo 1 later');
  await waitForText('Not now.');
  // Moving the first photo later means from index 0 to index 1, although the button counts from 1.
  expect(onMove.mock.calls).toEqual([[0, 1]]);

  // The same board as a visitor sees it: one photo, no ownership and no `onMove`.
  screen.render(() => <PhotoBoardViewer pins={pins.slice(1)} owner={false} onClose={onClose} />);
  await waitForText('1 pinned photo');
  expect(getScreenText()).not.toContain('Drag photos');
  expect(document.querySelector('[aria-label^="Move photo"]')).toBeNull();
});
