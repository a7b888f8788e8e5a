// @vitest-environment happy-dom
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { makeOnce } from '#core/requests/makeOnce.ts';
import { renderHook } from '#core/testing/renderHook.ts';
import { keptEdits, useEdit } from './useEdit.ts';

test('a form follows what others change, and saves only what was touched', async () => {
  let store: (change: object) => void = () => undefined;
  const form = renderHook(() => {
    const [stored, setStored] = useState({ name: 'Cooks', mayBan: true, mayKick: false });
    store = change => setStored(before => ({ ...before, ...change }));
    return useEdit(stored);
  });
  const see = (expected: object) => vi.waitFor(() => expect(form.current()).toMatchObject(expected));

  form.current().edit({ mayKick: true });
  store({ mayBan: false });
  await see({ fields: { mayBan: false, mayKick: true }, changes: { mayKick: true }, isDirty: true });

  // What is put back was not touched.
  form.current().edit({ name: 'Chefs' });
  await see({ changes: { name: 'Chefs' } });
  form.current().edit({ name: 'Cooks' });
  await see({ changes: { mayKick: true } });
  store({ name: 'Bakers' });
  await see({ fields: { name: 'Bakers' } });

  const send = vi.fn(async (changes: object) => {
    // Put back, but only after it was sent: this is still to be saved.
    form.current().edit({ mayKick: false });
    store(changes);
  });
  await form.current().save(send);
  expect(send).toHaveBeenCalledWith({ mayKick: true });
  await see({ fields: { name: 'Bakers', mayBan: false }, changes: { mayKick: false }, isDirty: true });
  await expect(form.current().save(() => Promise.reject(new Error('offline')))).rejects.toThrow('offline');
  await see({ changes: { mayKick: false } });
  form.unmount();
});

test('a form that closes while it is saved keeps nothing of what was saved', async () => {
  const kept = keptEdits<{ name: string }>()('cooks');
  const form = renderHook(() => useEdit({ name: 'Cooks' }, kept));
  form.current().edit({ name: 'Chefs' });
  await vi.waitFor(() => expect(kept.touched).toEqual({ name: 'Chefs' }));
  await form.current().save(async () => form.unmount());
  expect(kept.touched).toEqual({});
});

test('what is pressed in a form that was closed while it saves, and opened again, is made once', async () => {
  const kept = keptEdits<{ title: string }>()('new');
  const open = () => renderHook(() => useEdit({ title: '' }, kept));
  const ideas: string[] = [];
  let answer: () => void = () => undefined;
  const create = makeOnce((title: string) => ({
    list: async () => ideas.map(id => ({ id })),
    isIt: ({ id }) => id === title,
    async send() {
      ideas.push(title);
      await new Promise<void>(resolve => {
        answer = resolve;
      });
    },
  }));
  const press = async ({ current }: ReturnType<typeof open>) => {
    const { written, fields, reset } = current();
    await create(written, fields.title);
    reset();
  };
  const first = open();
  first.current().edit({ title: 'Porch' });
  await vi.waitFor(() => expect(first.current().fields.title).toBe('Porch'));
  const making = press(first);
  await vi.waitFor(() => expect(ideas).toHaveLength(1));
  first.unmount();
  const second = open();
  const again = press(second);
  answer();
  await Promise.all([making, again]);
  // Its answer came before this press, but the form was open all the while.
  const third = open();
  expect(third.current().fields.title).toBe('');
  expect(ideas).toEqual(['Porch']);
  for (const form of [second, third]) form.unmount();
});
