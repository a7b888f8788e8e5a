// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { closePage, intercept, openPageOf } from '#core/testing/page.ts';
import type { LocalServer } from '../../../../localserver/server.ts';
import type { EditorStore } from './editorStore.ts';

let server: LocalServer;
let editor: EditorStore;

beforeEach(async () => {
  server = await openPageOf('maya');
  const { createEditorStore } = await import('./editorStore.ts');
  editor = createEditorStore();
});
afterEach(() => closePage(server));

const see = async () => {
  const { isDirty } = await import('./editorStore.ts');
  const state = editor.useEditorState.getState();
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
  // Nor is what was changed while it was on its way.
  const saving = editor.save();
  editor.change({ hue: 50 });
  await saving;
  expect(await see()).toMatchObject({ isDirty: true, look: { hue: 50 }, notice: '' });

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

test('what is unsaved waits for the next opening, and a late answer does not undo what was saved', async () => {
  const { openedEditor } = await import('./editorStore.ts');
  const first = openedEditor();
  await first.load();
  first.change({ hue: 40 });
  editor = openedEditor();
  await editor.load();
  expect(await see()).toMatchObject({ isDirty: true, look: { hue: 40 }, history: { past: [{ hue: 0 }] } });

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
  await editor.save();
  answer?.();
  await late;
  expect(await see()).toMatchObject({ isDirty: false, look: { hue: 40 } });
});

test('what another window saves is shown here, and unsaved changes stay', async () => {
  const { openedEditor } = await import('./editorStore.ts');
  editor = openedEditor();
  await editor.load();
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
});
