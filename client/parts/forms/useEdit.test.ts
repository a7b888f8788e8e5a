// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { renderHook } from '#core/testing/renderHook.ts';
import { useEdit } from './useEdit.ts';

test('a form shows what others change, and saves only what the user has changed', async () => {
  let stored = { name: 'Soup', isPublic: false, text: 'Bring bowls' };
  const form = renderHook(() => useEdit(stored));
  const edit = (change: Partial<typeof stored>) => act(() => form.current().edit(change));
  /** Simulates a change of the stored event, by someone else or by saving this form. */
  const store = (change: Partial<typeof stored>) => {
    stored = { ...stored, ...change };
    form.rerender();
  };
  const expectForm = (fields: Partial<typeof stored>, changes: Partial<typeof stored>) => {
    expect(form.current().fields).toMatchObject(fields);
    expect(form.current().changes).toEqual(changes);
  };

  edit({ isPublic: true });
  store({ name: 'Stew' });
  expectForm({ name: 'Stew', isPublic: true }, { isPublic: true });

  // A field counts as unchanged if the user has changed it back.
  edit({ name: 'Broth' });
  edit({ name: 'Stew' });
  store({ name: 'Salad' });
  expectForm({ name: 'Salad' }, { isPublic: true });

  await act(() =>
    form.current().save(async changes => {
      // The user types this while the form is being saved, so it still has to be saved.
      edit({ text: 'Bring bowls and spoons' });
      store(changes);
    }),
  );
  expectForm({ isPublic: true }, { text: 'Bring bowls and spoons' });
  // Changes that are already saved don't come back.
  store({ isPublic: false });
  expectForm({ isPublic: false }, { text: 'Bring bowls and spoons' });

  await expect(form.current().save(() => Promise.reject(new Error('offline')))).rejects.toThrow('offline');
  expectForm({}, { text: 'Bring bowls and spoons' });
  form.unmount();
});
