import {
  type BufferGeometry,
  type CanvasTexture,
  Color,
  type Group,
  InstancedMesh,
  type Material,
  MeshPhysicalMaterial,
  type MeshPhysicalMaterialParameters,
  type MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  Object3D,
  RepeatWrapping,
} from 'three';
import { getServerTime } from '#core/time/serverTime.ts';
import { seededLcg } from '#rooms/themes/kit/seededLcg.ts';
import { type Context, withStops } from '#scene/painting.ts';
import type { Triple } from '#scene/pieces.ts';
import type { PropToolkit } from '../toolkit/propToolkit.ts';

/** The parts of a den's room that showcase pieces use. */
export type ShowcaseHost = {
  /** The den's group. Things that fly through the room are added here. */
  readonly root: Group;
  readonly wallHeight: number;
  /** Decorations that hang from the ceiling. They are hidden in the view from above. */
  readonly ceilingDecor: Object3D[];
};

/** The server's time in seconds. Everyone in a den sees the same animation, whenever they opened the page. */
export const getSharedSeconds = (): number => getServerTime() / 1000;

/**
 * Moves a piece to its state at `seconds` on the shared clock. `step` is the time since the last call. Animators aren't
 * called while the room isn't drawn, and don't catch up on what they missed.
 */
type Animator = (seconds: number, step: number) => void;

type Crowd = {
  readonly shape: BufferGeometry;
  readonly material: Material;
  /** One colour for each instance. Defaults to the material's colour. */
  readonly colors?: readonly Color[];
};

/** Creates an invisible marker with a position, rotation and size. `many` draws an instance there. */
export function place(at: Triple, turn: Triple = [0, 0, 0], size: Triple = [1, 1, 1]): Object3D {
  const made = new Object3D();
  made.position.set(...at);
  made.rotation.set(...turn);
  made.scale.set(...size);
  return made;
}

/**
 * Moves the instances of a mesh to the current positions of their markers. Call `updateMatrixWorld` on the markers first.
 */
export function updateInstances(shapes: InstancedMesh, places: readonly Object3D[]): void {
  for (let n = 0; n < places.length; n++) {
    const at = places[n];
    if (at) shapes.setMatrixAt(n, at.matrixWorld);
  }
  shapes.instanceMatrix.needsUpdate = true;
  shapes.computeBoundingSphere();
}

function paintWood(context: Context, color: string): void {
  const { r, g, b } = new Color(color);
  const random = seededLcg(Math.round(255 * (7 * r + 13 * g + b)));
  context.fillStyle = color;
  context.fillRect(0, 0, 256, 256);
  for (let line = 0; line < 90; line++) {
    const y = random() * 256;
    context.strokeStyle =
      random() > 0.5
        ? `rgba(255,235,200,${0.04 + random() * 0.06})`
        : `rgba(30,15,5,${0.06 + random() * 0.1})`;
    context.lineWidth = 0.6 + random() * 1.8;
    context.beginPath();
    for (let x = 0; x <= 256; x += 16) context.lineTo(x, y + Math.sin(x / 40 + line) * (1.5 + random() * 3));
    context.stroke();
  }
  context.strokeStyle = 'rgba(30,15,5,.22)';
  context.lineWidth = 1;
  for (let knot = 0; knot < 3; knot++) {
    const x = random() * 256;
    const y = random() * 256;
    for (const radius of [2, 4, 6, 8]) {
      context.beginPath();
      context.ellipse(x, y, radius * 2.4, radius, 0, 0, 2 * Math.PI);
      context.stroke();
    }
  }
}

function paintWeave(context: Context, color: string): void {
  context.fillStyle = color;
  context.fillRect(0, 0, 64, 64);
  context.fillStyle = 'rgba(0,0,0,.35)';
  for (let at = 0; at < 64; at += 4) {
    context.fillRect(at, 0, 1, 64);
    context.fillRect(0, at, 64, 1);
  }
  context.fillStyle = 'rgba(255,255,255,.08)';
  for (let x = 0; x < 64; x += 8) for (let y = 0; y < 64; y += 8) context.fillRect(x, y, 4, 4);
}

function paintSoftDot(context: Context): void {
  context.fillStyle = withStops(context.createRadialGradient(32, 32, 0, 32, 32, 31), [
    [0, 'rgba(255,255,255,1)'],
    [0.4, 'rgba(255,255,255,.55)'],
    [1, 'rgba(255,255,255,0)'],
  ]);
  context.fillRect(0, 0, 64, 64);
}

/**
 * Creates the toolkit for pieces that move or respond to clicks. It contains everything for furniture, plus finer materials
 * and geometries, and a clock.
 */
export function createShowcaseKit(tools: PropToolkit, host: ShowcaseHost) {
  const { track, studio, metal, painted } = tools;

  const physical = (color: string, extra: MeshPhysicalMaterialParameters = {}): MeshPhysicalMaterial =>
    track(
      new MeshPhysicalMaterial({ color, roughness: 0.4, envMap: studio, envMapIntensity: 0.8, ...extra }),
    );
  const standard = (color: string, extra: MeshStandardMaterialParameters = {}): MeshStandardMaterial =>
    tools.surface({ color, roughness: 0.5, envMap: studio, envMapIntensity: 0.5, ...extra });
  function repeated(texture: CanvasTexture, [u, v]: readonly [u: number, v: number]): CanvasTexture {
    texture.wrapS = texture.wrapT = RepeatWrapping;
    texture.repeat.set(u, v);
    return texture;
  }

  return {
    ...tools,
    ...host,
    /** Called 20 times per second, or once per second with reduced motion. */
    animators: [] as Animator[],
    /** Called on every frame with the seconds since the last one, for movements that would stutter otherwise. */
    frames: [] as ((step: number) => void)[],
    state: { musicOn: false },
    /** Keeps a part separate when furniture is merged, because it changes later. */
    animated<Part extends Object3D>(part: Part): Part {
      part.traverse(each => {
        each.userData.denAnimated = true;
      });
      return part;
    },
    standard,
    physical,
    glass: (color = '#e8f6ff', opacity = 0.16): MeshPhysicalMaterial =>
      physical(color, {
        transparent: true,
        opacity,
        roughness: 0.02,
        metalness: 0,
        clearcoat: 1,
        clearcoatRoughness: 0.02,
        envMapIntensity: 1.8,
        depthWrite: false,
        side: 2,
      }),
    /** These materials are shared by all pieces, so never change them. */
    chrome: () => metal('#dfe3e8', 0.1),
    brass: () => metal('#c9a24b', 0.28),
    steel: () => metal('#868d98', 0.35),
    wood(
      color: string,
      {
        repeat = [1, 1],
        vertical = false,
        gloss = 0.45,
      }: { repeat?: readonly [u: number, v: number]; vertical?: boolean; gloss?: number } = {},
    ): MeshPhysicalMaterial {
      const map = repeated(
        painted(`wood ${color}`, [256, 256], context => paintWood(context, color)),
        repeat,
      );
      if (vertical) map.rotation = Math.PI / 2;
      return physical('#ffffff', {
        map,
        roughness: 0.45,
        clearcoat: gloss,
        clearcoatRoughness: 0.25,
        envMapIntensity: 0.45,
      });
    },
    cloth: (color: string, repeat = 6): MeshStandardMaterial =>
      standard('#ffffff', {
        map: repeated(
          painted(`cloth ${color}`, [64, 64], context => paintWeave(context, color)),
          [repeat, repeat],
        ),
        roughness: 0.95,
        envMapIntensity: 0.1,
      }),
    /** Adds an instanced mesh with one instance at each marker. Call `updateInstances` when the markers move. */
    many(
      parent: Object3D,
      places: readonly Object3D[],
      { shape, material, colors = [] }: Crowd,
    ): InstancedMesh {
      const all = track(new InstancedMesh(track(shape), material, places.length));
      for (const place of places) place.updateWorldMatrix(true, false);
      updateInstances(all, places);
      colors.forEach((color, at) => {
        all.setColorAt(at, color);
      });
      // Ignore clicks on the instances. Clicks are checked against the parts around them, which is faster.
      all.raycast = () => undefined;
      parent.add(all);
      return all;
    },
    /** A soft dot for sprites, sparks and pools of light. */
    softDot: (): CanvasTexture => painted('soft dot', [64, 64], paintSoftDot),
  };
}

export type ShowcaseKit = ReturnType<typeof createShowcaseKit>;
