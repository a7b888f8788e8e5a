import { BackSide, CircleGeometry, Mesh, MeshBasicMaterial, type Scene, SphereGeometry } from 'three';
import { type Context, fillEllipse, fillShape, withStops } from '#scene/painting.ts';
import type { Halo } from '../kit/halos.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { seededLcg } from '../kit/seededLcg.ts';

const SIZE = { width: 1024, height: 512 };
/** Increases the resolution of the sky's texture, because the sky fills half of the view. */
const FINENESS = 2;
const STARS = 420;
const MOON = { at: [-40, 45, -80], radius: 3.2 } as const;

/** Paints the last evening light behind distant hills and trees. */
function paintHorizon(paint: Context): void {
  const { width, height } = SIZE;
  const random = seededLcg(4);
  paint.fillStyle = withStops(paint.createLinearGradient(0, 0.3 * height, 0, height), [
    [0, 'rgba(40,38,110,0)'],
    [0.6, 'rgba(58,58,128,.75)'],
    [1, 'rgba(122,82,140,.95)'],
  ]);
  paint.fillRect(0, 0, width, height);
  for (const [color, tall] of [
    ['#2b2a5c', 31],
    ['#1b2148', 23],
  ] as const) {
    paint.fillStyle = color;
    for (let x = -10; x < width + 10; x += 7 + random() * 8) {
      const size = tall * (0.6 + random() * 0.7);
      if (random() > 0.4)
        fillShape(paint, [
          [x - 0.3 * size, height],
          [x, height - 1.3 * size],
          [x + 0.3 * size, height],
        ]);
      else fillEllipse(paint, [x, height - 0.5 * size], [0.42 * size, 0.6 * size]);
    }
  }
}

function paintSky(paint: Context, random: () => number): void {
  const { width, height } = SIZE;
  paint.scale(FINENESS, FINENESS);
  paint.fillStyle = withStops(paint.createLinearGradient(0, 0, 0, height), [
    [0, '#04070f'],
    [0.75, '#0b1a2a'],
    [1, '#14303a'],
  ]);
  paint.fillRect(0, 0, width, height);
  paint.fillStyle = '#dfe8ff';
  for (let star = 0; star < STARS; star++) {
    paint.globalAlpha = 0.3 + 0.7 * random();
    // The stars are painted half as wide as high, because the sky stretches the texture to twice its width.
    paint.fillRect(width * random(), 400 * random(), 0.7, 1.4);
  }
  paint.globalAlpha = 1;
  paintHorizon(paint);
}

export const MOONLIGHT: Halo = { at: [-39, 44, -78], size: 26, color: '#8fa4ff', strength: 0.5 };

/**
 * Adds the stars and the moon, farther away than everything else, directly to the scene. Returns a
 * function that removes them.
 */
export function addNightSky(kit: RoomKit, scene: Scene): () => void {
  const map = kit.canvasTexture(
    FINENESS * SIZE.width,
    paint => paintSky(paint, kit.random),
    FINENESS * SIZE.height,
  );
  const dome = new Mesh(
    kit.track(new SphereGeometry(110, 32, 16, 0, 2 * Math.PI, 0, Math.PI / 2)),
    kit.track(new MeshBasicMaterial({ map, side: BackSide, fog: false, depthWrite: false })),
  );
  dome.renderOrder = -1;
  const moon = new Mesh(
    kit.track(new CircleGeometry(MOON.radius, 40)),
    kit.track(new MeshBasicMaterial({ color: '#e9eef8', fog: false })),
  );
  moon.position.set(...MOON.at);
  // Keeps the moon parallel to the image plane. If it faced the camera, it would look like an egg
  // near the edge of the view.
  moon.onBeforeRender = (_renderer, _scene, camera) => {
    camera.getWorldQuaternion(moon.quaternion);
    moon.updateMatrix();
    moon.updateMatrixWorld(true);
  };
  scene.add(dome, moon);
  return () => scene.remove(dome, moon);
}
