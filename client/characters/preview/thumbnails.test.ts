// @vitest-environment happy-dom
import { Group, type WebGLRenderer } from 'three';
import { expect, test, vi } from 'vitest';
import { createThumbnails } from './thumbnails.ts';

test('closing the stage rejects pending and later requests for pictures', async () => {
  const dispose = vi.fn();
  // `ready` never settles, so the first picture hangs in `arrive` until the stage closes.
  const pet = vi.fn(() => ({
    object: new Group(),
    ready: new Promise<void>(() => undefined),
    update: vi.fn(),
    dispose,
  }));
  const kit = { create: vi.fn(), prepare: vi.fn(), pet, dispose: vi.fn() };
  const { thumbnail, petThumbnail, dispose: close } = createThumbnails({} as WebGLRenderer, kit);
  // Pictures are taken one at a time, so the second pet and the character are still queued when
  // the first pet is made.
  const pictures = [petThumbnail(1, '#ffffff'), petThumbnail(2, '#ffffff'), thumbnail({})];
  const outcomes = Promise.allSettled(pictures);
  await vi.waitFor(() => expect(pet).toHaveBeenCalledOnce());
  close();
  // Closing clears twice: first the shown pet becomes the previous one, then it is disposed,
  // before `close` returns.
  expect(dispose).toHaveBeenCalledOnce();
  expect((await outcomes).map(({ status }) => status)).toEqual(['rejected', 'rejected', 'rejected']);
  await expect(thumbnail({})).rejects.toThrow('The stage has closed.');
  // Queued requests lose the race against `closed` before their subject is made.
  expect(pet).toHaveBeenCalledOnce();
  expect(kit.create).not.toHaveBeenCalled();
});
