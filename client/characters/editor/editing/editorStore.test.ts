// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { closePage, intercept, openPage, signUp } from '#core/testing/page.ts';
import { type LocalServer, startLocalServer } from '../../../../localserver/server.ts';
import type { EditorStore } from './editorStore.ts';

let server: LocalServer;
let editor: EditorStore;

beforeEach(async () => {
  server = await startLocalServer();
  openPage(server);
  await signUp(server, 'maya');
  const { createEditorStore } = await import('./editorStore.ts');
  editor = createEditorStore();
});
afterEach(() => closePage(server));

const see = async () => {
  const { isDirty } = await import('./editorStore.ts');
  const state = editor.useState.getState();
  return { ...state, isDirty: isDirty(state), look: state.history?.look };
};

test('a look is saved for everybody, and a failure loses nothing of it', async () => {
  const { hear } = await import('#core/windowEvents.ts');
  const heard = vi.fn();
  const stop = hear('quorvel:character-saved', event => heard(event.detail.hue));
  await editor.load();
  expect(await see()).toMatchObject({ isDirty: false, look: { hue: 0 } });

  editor.change({ hue: 40 });
  const put = intercept('/api/me/character', async () =>
    Response.json({ error: 'The cellar is flooded.' }, { status: 500 }),
  );
  await editor.save();
  expect(await see()).toMatchObject({
    isDirty: true,
    saveError: 'The cellar is flooded.',
    look: { hue: 40 },
  });
  expect(heard).not.toHaveBeenCalled();

  put.mockImplementation(send => send());
  await editor.save();
  expect(await see()).toMatchObject({
    isDirty: false,
    isSaving: false,
    saveError: '',
    notice: 'Character saved to your account.',
  });
  expect(heard).toHaveBeenCalledExactlyOnceWith(40);
  stop();
  // What is undone is not what was saved.
  editor.undo();
  expect(await see()).toMatchObject({ isDirty: true, notice: '' });
  editor.redo();

  editor.change({ hue: 50 });
  editor.discard();
  expect(await see()).toMatchObject({ isDirty: false, look: { hue: 40 }, notice: '' });
  editor.undo();
  expect(await see()).toMatchObject({ isDirty: true, look: { hue: 50 } });
});

test('an older answer does not undo what a newer one has brought', async () => {
  const { api } = await import('#core/requests/api.ts');
  let answerFirst: (() => void) | undefined;
  const asked = intercept('/api/me/character', send => send());
  asked.mockImplementationOnce(async send => {
    const answer = await send();
    await new Promise<void>(resolve => {
      answerFirst = resolve;
    });
    return answer;
  });
  const first = editor.load();
  await vi.waitFor(() => expect(answerFirst).toBeDefined());
  const { DEFAULT_APPEARANCE } = await import('#rules/appearance/normalize.ts');
  await api.saveCharacter({ ...DEFAULT_APPEARANCE, hue: 70 });
  await editor.load();
  answerFirst?.();
  await first;
  expect(await see()).toMatchObject({ look: { hue: 70 }, loadError: '' });
});

/** The editor as the settings have it. */
async function openSettings() {
  const { openedEditor } = await import('./editorStore.ts');
  const { closeDialog, openDialog } = await import('#core/navigation/screens.ts');
  const turnTo = async (page: 'character' | 'profile') => {
    openDialog('settings', { page });
    await Promise.resolve();
  };
  await turnTo('character');
  editor = openedEditor();
  await editor.load();
  const close = async () => {
    closeDialog('settings');
    await Promise.resolve();
  };
  /** Who is edited the next time. */
  const lookAgain = async () => {
    await turnTo('character');
    const next = openedEditor();
    await close();
    return next;
  };
  return { openedEditor, turnTo, close, lookAgain };
}

test('a look at another page of the settings keeps what was made, and closing them drops it', async () => {
  const { openedEditor, turnTo, close, lookAgain } = await openSettings();
  await turnTo('profile');
  expect(openedEditor()).toBe(editor);
  await close();
  expect(await lookAgain()).not.toBe(editor);
});

test('settings closed while a look is saved drop it only once that has worked', async () => {
  const { openedEditor, turnTo, close, lookAgain } = await openSettings();
  const put = intercept('/api/me/character', async () => Response.json({}, { status: 500 }));
  editor.change({ hue: 40 });
  const failing = editor.save();
  await close();
  await failing;
  const { closeDialog, openDialog } = await import('#core/navigation/screens.ts');
  openDialog('whatsNew', {});
  closeDialog('whatsNew');
  await Promise.resolve();
  expect(openedEditor()).toBe(editor);
  expect(await see()).toMatchObject({ isDirty: true, look: { hue: 40 } });

  put.mockImplementation(send => send());
  await turnTo('character');
  const saving = editor.save();
  await close();
  await saving;
  expect(await lookAgain()).not.toBe(editor);
});

test('what another window saves is shown here, and unsaved changes stay', async () => {
  const { close } = await openSettings();
  const { api } = await import('#core/requests/api.ts');
  const { raise } = await import('#core/windowEvents.ts');
  const { DEFAULT_APPEARANCE } = await import('#rules/appearance/normalize.ts');
  const saveElsewhere = async (hue: number) => {
    await api.saveCharacter({ ...DEFAULT_APPEARANCE, hue });
    raise('quorvel:character-refresh');
    await vi.waitFor(async () => expect(await see()).toMatchObject({ saved: { hue } }));
  };
  await saveElsewhere(70);
  expect(await see()).toMatchObject({ isDirty: false, look: { hue: 70 } });
  editor.change({ pet: 3 });
  await saveElsewhere(80);
  expect(await see()).toMatchObject({ isDirty: true, look: { hue: 80, pet: 3 } });
  editor.discard();
  expect(await see()).toMatchObject({ look: { hue: 80, pet: 0 } });
  await close();
});
