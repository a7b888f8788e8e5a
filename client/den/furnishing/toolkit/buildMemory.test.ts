/*
 * Checks that a build memory carries paintings and geometries over to later builds without
 * changing what those builds produce. Both tests run more than one build against the same memory
 * and finish each with `endBuild`, because that call decides what survives.
 */
import { type CanvasTexture, Group, SRGBColorSpace } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { createRoomKit } from '#rooms/themes/kit/roomKit.ts';
import { seededLcg } from '#rooms/themes/kit/seededLcg.ts';
import { servePaintableCanvases } from '#rooms/themes/testing/paintableCanvases.ts';
import { createBuildMemory } from './buildMemory.ts';

beforeEach(() => servePaintableCanvases());

test('repaints only paintings whose random numbers have changed', () => {
  const memory = createBuildMemory();
  const painted = vi.fn();
  /** Runs one build after using up `before` random numbers. Returns the first random number after its paintings. */
  const build = (before: number): number => {
    const random = seededLcg(7);
    for (let draw = 0; draw < before; draw++) random();
    memory.painting('plain', random, () => paint('plain'));
    memory.painting('speckled', random, () => {
      random();
      return paint('speckled');
    });
    memory.endBuild();
    return random();
  };
  const paint = (name: string) => {
    painted(name);
    // A bare object is enough, because `painting` reads only `image` and `source`. It has no
    // colour space, so the last assertion can pass only for a texture that the memory made itself.
    return { image: {}, source: {} } as CanvasTexture;
  };

  const after = build(0);
  expect(build(0)).toBe(after);
  expect(painted.mock.calls).toEqual([['plain'], ['speckled']]);
  // One number used up beforehand changes the state in which 'speckled' starts, so its stored key
  // no longer matches. 'plain' uses none and is found by its key alone.
  build(1);
  expect(painted.mock.calls.slice(2)).toEqual([['speckled']]);
  // Without this colour space, everything would look pale after the first change of a den.
  expect(memory.painting('plain', seededLcg(7), () => paint('plain')).colorSpace).toBe(SRGBColorSpace);
});

test('reuses geometries in later builds, and disposes them when no build uses them any more', () => {
  const memory = createBuildMemory();
  const build = (sizes: readonly number[]) => {
    const kit = createRoomKit(new Group(), new Group(), 1, undefined, memory);
    const shapes = sizes.map(size => kit.box([size, 1, 1], [0, 0, 0], '#ffffff', 0.1).geometry);
    memory.endBuild();
    kit.dispose();
    return shapes;
  };
  const [kept, dropped] = build([1, 2]);
  const callback = vi.fn();
  // Added after the first kit is disposed, so only disposals during the second build count.
  for (const shape of [kept, dropped]) shape?.addEventListener('dispose', ({ target }) => callback(target));
  expect(build([1])).toEqual([kept]);
  expect(callback.mock.calls).toEqual([[dropped]]);
});
