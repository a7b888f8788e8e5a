// @vitest-environment happy-dom
import { PerspectiveCamera, Scene } from 'three';
import { expect, test, vi } from 'vitest';
import { createTelevision } from './television.ts';

/**
 * The idle picture throws without a 2D context, so this one is faked: any property reads as a
 * function, and any assignment succeeds.
 */
function open() {
  const paint = new Proxy({}, { get: () => () => ({ width: 10 }), set: () => true });
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(paint as never);
  const container = document.body.appendChild(document.createElement('div'));
  return createTelevision({ theme: 'Lounge', scene: new Scene(), container });
}

test('a page on the television plays even if no frame is drawn, as in a hidden window', () => {
  const television = open();
  const page = document.createElement('div');
  television.setPage(page, new PerspectiveCamera());
  // `update` was never called, so `setPage` itself must have added the page.
  expect(page.isConnected).toBe(true);
  television.setPage(null, new PerspectiveCamera());
  expect(page.isConnected).toBe(false);
});

test('a shared screen continues when a repaired connection sends it as a new stream', () => {
  const played: unknown[] = [];
  vi.spyOn(HTMLMediaElement.prototype, 'srcObject', 'set').mockImplementation(stream => {
    // Disposing a stream sets `srcObject` to null, which isn't a playback.
    if (stream) played.push(stream);
  });
  const television = open();
  const [before, after] = [1, 2].map(() => ({ id: 'film' }) as MediaStream);
  for (const stream of [before, before, after]) television.setStream(stream ?? null);
  expect(played).toEqual([before, after]);
  // `toEqual` can't tell the two streams apart, as their contents are equal. Only `toBe` proves
  // that the new one is playing.
  expect(played[1]).toBe(after);
});
