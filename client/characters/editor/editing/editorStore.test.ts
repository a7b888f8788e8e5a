// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { closePage, intercept, openPageOf } from '#core/testing/page.ts';
import { DEFAULT_APPEARANCE } from '#rules/appearance/normalize.ts';
import type { LocalServer } from '../../../../localserver/server.ts';
import type { EditorStore } from './editorStore.ts';

let server: LocalServer;
let editor: EditorStore;

// Each test gets its own store, which starts without a history. Changes have no effect until a
// load has finished.
beforeEach(async () => {
  server = await openPageOf('maya');
  const { createEditorStore } = await import('./editorStore.ts');
  editor = createEditorStore();
});
afterEach(() => closePage(server));

/**
 * Takes a snapshot, so call it again after each action. `look` is undefined until the appearance
 * has loaded.
 */
const readState = async () => {
  const { isDirty } = await import('./editorStore.ts');
  const state = editor.useEditorState.getState();
  return { ...state, isDirty: isDirty(state), look: state.history?.appearance };
};

test('announces a saved appearance, and keeps the changes when saving fails', async () => {
  const { subscribeWindowEvent } = await import('#core/page/windowEvents.ts');
  const callback = vi.fn();
  const stop = subscribeWindowEvent('quorvel:character-saved', event => callback(event.detail.hue));
  await editor.load();
  expect(await readState()).toMatchObject({ isDirty: false, look: { hue: 0 } });

  editor.change({ hue: 40 });
  // The error text in the response body ends up in `saveError`. The edited appearance stays, so
  // the user can try again.
  const put = intercept('/api/me/character', async () =>
    Response.json({ error: 'The cellar is flooded.' }, { status: 500 }),
  );
  await editor.save();
  expect(await readState()).toMatchObject({
    isDirty: true,
    saveError: 'The cellar is flooded.',
    look: { hue: 40 },
  });
  // The event is sent only once a response has arrived and been stored, so a failed save must not
  // reach the listener.
  expect(callback).not.toHaveBeenCalled();

  // From here on, requests go through to the server.
  put.mockImplementation(send => send());
  await editor.save();
  expect(await readState()).toMatchObject({
    isDirty: false,
    isSaving: false,
    saveError: '',
    notice: 'Character saved to your account.',
  });
  expect(callback).toHaveBeenCalledExactlyOnceWith(40);
  stop();
  // After an undo, the shown appearance differs from the saved one.
  editor.undo();
  expect(await readState()).toMatchObject({ isDirty: true, notice: '' });
  editor.redo();
  // A change made during a save stays unsaved, too.
  const saving = editor.save();
  // `save` has already read the appearance with hue 40 when it returns its promise. So 40 becomes
  // the saved hue, while the history moves on to 50.
  editor.change({ hue: 50 });
  await saving;
  expect(await readState()).toMatchObject({ isDirty: true, look: { hue: 50 } });

  editor.discard();
  expect(await readState()).toMatchObject({ isDirty: false, look: { hue: 40 }, notice: '' });
  // Discarding is an undo step of its own, so one undo brings back hue 50.
  editor.undo();
  expect(await readState()).toMatchObject({ isDirty: true, look: { hue: 50 } });
});

test('an outdated response does not replace a newer one', async () => {
  const { api } = await import('#core/requests/api.ts');
  let answerFirst: (() => void) | undefined;
  const asked = intercept('/api/me/character', send => send());
  // Holds back only the first response, after fetching it. It therefore contains the appearance
  // from before the save below.
  asked.mockImplementationOnce(async send => {
    const answer = await send();
    await new Promise<void>(resolve => {
      answerFirst = resolve;
    });
    return answer;
  });
  const first = editor.load();
  // Without this wait, the save could reach the server first, and the held response would already
  // contain hue 70.
  await vi.waitFor(() => expect(answerFirst).toBeDefined());
  await api.saveCharacter({ ...DEFAULT_APPEARANCE, hue: 70 });
  await editor.load();
  answerFirst?.();
  await first;
  expect(await readState()).toMatchObject({ look: { hue: 70 }, loadError: '' });
});

test('ignores an outdated response after a save', async () => {
  await editor.load();
  editor.change({ hue: 40 });
  let answer: (() => void) | undefined;
  const asked = intercept('/api/me/character', send => send());
  asked.mockImplementationOnce(async send => {
    const old = await send();
    await new Promise<void>(resolve => {
      answer = resolve;
    });
    return old;
  });
  const late = editor.load();
  await vi.waitFor(() => expect(answer).toBeDefined());
  // Saving also starts a new check for the latest request, which makes the held load outdated.
  // Otherwise its hue 0 would replace both the saved and the edited appearance, as nothing is
  // unsaved by then.
  await editor.save();
  answer?.();
  await late;
  expect(await readState()).toMatchObject({ isDirty: false, look: { hue: 40 } });
});

test('loading again shows what was saved on another device, but keeps unsaved changes', async () => {
  const { api } = await import('#core/requests/api.ts');
  const saveElsewhere = (look: object) => api.saveCharacter({ ...DEFAULT_APPEARANCE, ...look });
  await editor.load();
  await saveElsewhere({ hue: 70 });
  await editor.load();
  expect(await readState()).toMatchObject({ isDirty: false, look: { hue: 70 } });
  editor.change({ sat: 20 });
  await saveElsewhere({ hue: 80 });
  await editor.load();
  // The load updated only `saved`, to hue 80. The edited appearance keeps hue 70 from the earlier
  // load, and discarding then switches to the newer one.
  expect(await readState()).toMatchObject({ isDirty: true, look: { hue: 70, sat: 20 } });
  editor.discard();
  expect(await readState()).toMatchObject({ isDirty: false, look: { hue: 80, sat: 0 } });
});

test('shows a notice when a save fails after the editor was closed', async () => {
  const { useToastMessage } = await import('#core/notifications/toastMessage.ts');
  const close = editor.open();
  // `open` starts loading but doesn't return the promise, so this waits for the result. A change
  // before that would be ignored.
  await vi.waitFor(async () => expect((await readState()).saved).not.toBeNull());
  editor.change({ hue: 40 });
  intercept('/api/me/character', () => Promise.reject(new TypeError('Failed to fetch')));
  await editor.save();
  // While the editor is open, the failure goes to `saveError` instead of a toast.
  expect(useToastMessage.getState().message).toBeNull();
  const saving = editor.save();
  // Must come before the request fails: the store checks whether it is closed only when it handles
  // the error.
  close();
  await saving;
  expect(useToastMessage.getState().message).toEqual({
    title: 'Could not save your character.',
    text: 'Cannot reach the Quorvel server.',
  });
});

test('warns about unsaved changes before the page closes, while the editor is open', async () => {
  const { wouldLoseData } = await import('#core/platform/reloadApp.ts');
  const close = editor.open();
  // Without a loaded appearance, the change below would do nothing and there would be no unsaved
  // changes to warn about.
  await editor.load();
  expect(wouldLoseData()).toBe(false);
  editor.change({ hue: 40 });
  expect(wouldLoseData()).toBe(true);
  // Removes the warning even though hue 40 is still unsaved.
  close();
  expect(wouldLoseData()).toBe(false);
});
