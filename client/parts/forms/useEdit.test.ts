// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { renderHook } from '#core/testing/renderHook.ts';
import { useEdit } from './useEdit.ts';

type Event = { readonly name: string; readonly isPublic: boolean; readonly text: string };

/** An event that several people can change, and its form, which keeps the long text. */
function openEvent(key: string) {
  let stored: Event = { name: 'Soup', isPublic: false, text: 'Bring bowls' };
  const open = () => renderHook(() => useEdit<Event>(key, stored, ['text']));
  let form = open();
  return {
    edit: (change: Partial<Event>) => act(() => form.current().edit(change)),
    /** Simulates a change of the stored event, by someone else or by saving this form. */
    store(change: Partial<Event>): void {
      stored = { ...stored, ...change };
      form.rerender();
    },
    save: (send: () => Promise<void>) => form.current().save(send),
    close: () => form.unmount(),
    open: () => {
      form = open();
    },
    see(fields: Partial<Event>, changes: Partial<Event> = {}): void {
      form.rerender();
      expect(form.current()).toMatchObject({ fields });
      expect(form.current().changes).toEqual(changes);
    },
  };
}

test('a form shows what others change, and saves only what the user has changed', async () => {
  const event = openEvent('follows');
  event.edit({ isPublic: true });
  event.store({ name: 'Stew' });
  event.see({ name: 'Stew', isPublic: true }, { isPublic: true });

  // A field counts as unchanged if it was changed back, or if someone else has saved the same value.
  event.edit({ name: 'Broth' });
  event.edit({ name: 'Stew' });
  event.store({ isPublic: true });
  event.store({ name: 'Salad', isPublic: false });
  event.see({ name: 'Salad', isPublic: false });

  event.edit({ isPublic: true });
  await event.save(async () => {
    // The user changes the switch back after it was sent, so this change still has to be saved.
    event.edit({ isPublic: false });
    event.store({ isPublic: true });
  });
  event.see({ isPublic: false }, { isPublic: false });
  await expect(event.save(() => Promise.reject(new Error('offline')))).rejects.toThrow('offline');
  event.see({ isPublic: false }, { isPublic: false });
  event.close();
});

test('names and switches are dropped when the form closes, and long texts are kept until someone else changes them', () => {
  const event = openEvent('lasts');
  const again = () => {
    event.close();
    event.open();
  };
  event.edit({ name: 'Sou', isPublic: true, text: 'Bring bowls and' });
  again();
  event.see({ name: 'Soup', isPublic: false, text: 'Bring bowls and' }, { text: 'Bring bowls and' });

  // Text typed since the form was opened stays in its field when someone else changes the event. It is dropped once
  // the form is opened again.
  event.edit({ text: 'Bring bowls and spoons' });
  event.store({ text: 'Bring a chair' });
  event.see({ text: 'Bring bowls and spoons' }, { text: 'Bring bowls and spoons' });
  again();
  event.see({ text: 'Bring a chair' });
  event.close();
});

test('a form that is reopened while it saves shows the values being saved, and drops everything else', async () => {
  const event = openEvent('saves');
  event.edit({ name: 'Stew' });
  await event.save(async () => {
    event.edit({ isPublic: true });
    event.close();
    event.open();
    event.see({ name: 'Stew', isPublic: false }, { name: 'Stew' });
    event.close();
  });
  event.open();
  event.see({ name: 'Soup' });
  event.close();
});

test('a picture uploaded after the form has closed is added to a new item, but not to an existing record', async () => {
  const record = { name: 'Soup', picture: '' };
  for (const [kept, picture] of [
    ['all', 'bowl.webp'],
    [[], ''],
  ] as const) {
    const open = () => renderHook(() => useEdit(`pictures ${kept}`, record, kept));
    const first = open();
    let arrive: () => void = () => undefined;
    const upload = first.current().upload(async () => {
      await new Promise<void>(resolve => {
        arrive = resolve;
      });
      first.current().edit({ picture: 'bowl.webp' });
    });
    first.unmount();
    const second = open();
    // A new item waits for its pictures. An existing record doesn't need them.
    expect(second.current().isUploading).toBe(kept === 'all');
    await act(async () => {
      arrive();
      await upload;
    });
    expect(second.current()).toMatchObject({ fields: { picture }, isUploading: false });
    second.unmount();
  }
});

test('a picture that is uploaded late does not undo what was typed since', () => {
  let stored = { name: 'Soup', picture: '' };
  const form = renderHook(() => useEdit('late picture', stored));
  const { edit: arrive } = form.current();
  stored = { ...stored, name: 'Stew' };
  form.rerender();
  act(() => form.current().edit({ name: 'Soup' }));
  act(() => arrive({ picture: 'bowl.webp' }));
  expect(form.current().changes).toEqual({ name: 'Soup', picture: 'bowl.webp' });
  form.unmount();
});

test('a new item keeps its suggested values, and its reopened form shows that it is being created', async () => {
  let start = 'today';
  const open = () => renderHook(() => useEdit('new event', { title: '', start }, 'all'));
  let answer: () => void = () => undefined;
  const answered = new Promise<void>(resolve => {
    answer = resolve;
  });
  const first = open();
  act(() => first.current().edit({ title: 'Soup' }));
  first.unmount();
  start = 'tomorrow';
  const second = open();
  expect(second.current().fields).toEqual({ title: 'Soup', start: 'today' });
  let making: Promise<unknown> | undefined;
  act(() => {
    making = second.current().save(() => answered);
  });
  second.unmount();
  const third = open();
  expect(third.current().isBeingMade).toBe(true);
  await act(async () => {
    answer();
    await making;
  });
  expect(third.current()).toMatchObject({ fields: { title: '', start: 'tomorrow' }, isBeingMade: false });
  third.unmount();

  // An upload is added to a closed form, unless the form was discarded.
  for (const [isDiscarded, title] of [
    [false, 'A picture'],
    [true, ''],
  ] as const) {
    const form = open();
    const { edit, reset } = form.current();
    if (isDiscarded) act(reset);
    form.unmount();
    edit({ title: 'A picture' });
    const next = open();
    expect(next.current().fields.title).toBe(title);
    next.unmount();
  }
});
