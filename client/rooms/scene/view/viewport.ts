import { MathUtils, type PerspectiveCamera, Vector3 } from 'three';
import type { ViewPoint } from '../loungeScene.ts';

/** Converts between positions in the room, in the scene's element, and on the page. */
export function createViewport(camera: PerspectiveCamera, container: HTMLElement) {
  const size = { width: 1, height: 1 };
  const projected = new Vector3();
  const project = (x: number, y: number, z: number) => projected.set(x, y, z).project(camera);
  return {
    size: size as Readonly<typeof size>,
    resize(width: number, height: number): void {
      Object.assign(size, { width, height });
    },
    /** Returns null for points behind the camera. */
    project(x: number, y: number, z: number): ViewPoint | null {
      const seen = project(x, y, z);
      if (seen.z > 1) return null;
      return { x: ((seen.x + 1) / 2) * size.width, y: ((1 - seen.y) / 2) * size.height };
    },
    /** Sets `into` to the position of a button above the point. Returns false if the button wouldn't be visible. */
    placeButton(into: { x: number; y: number }, x: number, y: number, z: number): boolean {
      const seen = project(x, y, z);
      if (Math.abs(seen.z) > 1) return false;
      into.x = ((seen.x + 1) / 2) * size.width;
      into.y = ((1 - seen.y) / 2) * size.height;
      return into.x > 16 && into.x < size.width - 16 && into.y > 16 && into.y < size.height - 40;
    },
    /** Returns the size of a pixel at a distance of one metre, in metres. */
    pixel: () => (2 * Math.tan(MathUtils.degToRad(camera.fov) / 2)) / (camera.zoom * size.height),
    /** Converts a point of the page to normalized device coordinates: -1 to 1, with y pointing up. */
    setPointer(into: { x: number; y: number }, clientX: number, clientY: number): void {
      const { left, top } = container.getBoundingClientRect();
      into.x = ((clientX - left) / size.width) * 2 - 1;
      into.y = 1 - ((clientY - top) / size.height) * 2;
    },
  };
}

export type Viewport = ReturnType<typeof createViewport>;
