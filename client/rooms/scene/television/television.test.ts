// @vitest-environment happy-dom
import { PerspectiveCamera, Scene } from 'three';
import { expect, test, vi } from 'vitest';
import { createTelevision } from './television.ts';

test('a page on the television plays although no frame is drawn, as in a hidden window', () => {
  const paint = new Proxy({}, { get: () => () => ({ width: 10 }), set: () => true });
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(paint as never);
  const container = document.body.appendChild(document.createElement('div'));
  const television = createTelevision({ theme: 'Lounge', scene: new Scene(), container });
  const page = document.createElement('div');
  television.setPage(page, new PerspectiveCamera());
  expect(page.isConnected).toBe(true);
  television.setPage(null, new PerspectiveCamera());
  expect(page.isConnected).toBe(false);
});
