/*
 * Checks that a model store loads a source once for several users, frees it only after the last
 * release, and loads again after a rejected read.
 */
import { BufferGeometry, Group, Mesh } from 'three';
import { expect, test, vi } from 'vitest';
import { createModelStore } from './modelStore.ts';

test('loads a model once, and frees its GPU resources when its last user releases it', async () => {
  const read = vi.fn(async (_source: string) => new Group().add(new Mesh()));
  const store = createModelStore(read, model => model);
  const freed = vi.spyOn(BufferGeometry.prototype, 'dispose');
  const [one, other] = [{}, {}];
  const model = await store.acquire(one, 'lamp');
  expect(await store.acquire(other, 'lamp')).toBe(model);

  // The second release finds this user already removed, so it must not count as the other user's
  // release.
  store.release(one);
  store.release(one);
  // Freeing happens in a promise callback, which has to run before the next check means anything.
  await Promise.resolve();
  expect(freed).not.toHaveBeenCalled();
  store.release(other);
  await vi.waitFor(() => expect(freed).toHaveBeenCalledTimes(1));
  expect(await store.acquire(one, 'lamp')).toBe(model);
  expect(read).toHaveBeenCalledTimes(1);
});

test('loads a model again after a failure', async () => {
  const read = vi.fn(async () => new Group());
  read.mockRejectedValueOnce(new Error('offline'));
  const store = createModelStore(read, model => model);
  const user = {};
  await expect(store.acquire(user, 'lamp')).rejects.toThrow('offline');
  await expect(store.acquire(user, 'lamp')).resolves.toBeInstanceOf(Group);
});
