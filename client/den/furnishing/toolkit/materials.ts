/*
 * Provides the metal, knit and glass materials of a den's furniture, with the two textures they
 * use. The studio texture is painted at once because one glass material needs it immediately,
 * while metals and knits wait until a piece asks for them. They are cached by their parameters, so
 * pieces that ask for the same ones share a material, and changing it changes them all.
 */
import {
  type CanvasTexture,
  EquirectangularReflectionMapping,
  MeshPhysicalMaterial,
  type MeshStandardMaterial,
  RepeatWrapping,
} from 'three';
import { once } from '#core/async.ts';
import type { RoomKit } from '#rooms/themes/kit/roomKit.ts';
import { createCache } from '#scene/cacheByKey.ts';
import { type Context, fillEllipse, withStops } from '#scene/painting.ts';

type PaintedTexture = (
  key: string,
  size: readonly [width: number, height: number],
  paint: (context: Context) => void,
) => CanvasTexture;

/** Paints an environment map: a warm room with lamps, which polished surfaces reflect. */
function paintStudio(context: Context): void {
  // Coordinates here assume the 256 by 128 canvas requested for 'studio'. The stops are fractions
  // of its height: 0.45 lies at about y = 58.
  context.fillStyle = withStops(context.createLinearGradient(0, 0, 0, 128), [
    [0, '#fff4e2'],
    [0.45, '#d8c3a6'],
    [0.62, '#8a7561'],
    [1, '#2a211b'],
  ]);
  context.fillRect(0, 0, 256, 128);
  context.fillStyle = '#fffaf0';
  for (const [x, width] of [
    [22, 30],
    [112, 16],
    [178, 42],
  ] as const)
    context.fillRect(x, 14, width, 36);
  context.fillStyle = '#f2dfc2';
  // The first and last patches touch the left and right edges, which meet in the reflection, so
  // they join into one patch 40 pixels wide.
  for (const [x, width] of [
    [0, 20],
    [60, 26],
    [150, 22],
    [236, 20],
  ] as const)
    context.fillRect(x, 52, width, 18);
}

function paintKnit(context: Context): void {
  context.fillStyle = '#9a9a9a';
  context.fillRect(0, 0, 64, 64);
  for (let y = 0; y < 64; y += 8)
    for (let x = 0; x < 64; x += 8)
      for (const side of [-1, 1]) {
        context.fillStyle = side < 0 ? '#d8d8d8' : '#c2c2c2';
        // In the first cell, the ellipses are centred at x = 2 and x = 6 and tilt in opposite
        // directions, like the two halves of a stitch.
        fillEllipse(context, [x + 4 + side * 2, y + 4], [1.7, 4], side * 0.5);
      }
}

/** Creates the materials that pieces of furniture share, most of them on first use. */
export function createPropMaterials(kit: RoomKit, painted: PaintedTexture) {
  const metals = createCache<string, MeshStandardMaterial>();
  const knits = createCache<string, MeshStandardMaterial>();
  const studio = painted('studio', [256, 128], paintStudio);
  // Needed in every build, because a painting reused from the memory comes back as a new texture
  // with the default mapping.
  studio.mapping = EquirectangularReflectionMapping;
  const loops = once(() => {
    const knit = painted('knit', [64, 64], paintKnit);
    // Without this wrapping, `repeat` would smear the edge pixels instead of tiling. Eight
    // stitches repeated five times give 40 in each direction.
    knit.wrapS = knit.wrapT = RepeatWrapping;
    knit.repeat.set(5, 5);
    return knit;
  });

  return {
    /** The environment map for polished surfaces. */
    studio,
    metal: (color: string, roughness = 0.2): MeshStandardMaterial =>
      metals.get(`${color}/${roughness}`, () =>
        kit.surface({ color, roughness, metalness: 1, envMap: studio, envMapIntensity: 1.3 }, 0),
      ),
    knitMaterial: (color: string): MeshStandardMaterial =>
      knits.get(color, () =>
        kit.surface({ color, map: loops(), bumpMap: loops(), bumpScale: 1.2, roughness: 1 }, 1),
      ),
    /** The glass of doors and showers. */
    clearGlassMaterial: kit.track(
      new MeshPhysicalMaterial({
        color: '#dceeff',
        transparent: true,
        opacity: 0.16,
        roughness: 0.05,
        metalness: 0.1,
        clearcoat: 1,
      }),
    ),
    /** The clearest glass, for shelves and cases. */
    glassMaterial: kit.track(
      new MeshPhysicalMaterial({
        color: '#f4f9ff',
        transparent: true,
        opacity: 0.2,
        roughness: 0.03,
        clearcoat: 1,
        envMap: studio,
        envMapIntensity: 1.6,
        depthWrite: false,
      }),
    ),
  };
}
