import {
  type BufferGeometry,
  type CanvasTexture,
  Group,
  type Material,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  type Object3D,
  PlaneGeometry,
  PointLight,
} from 'three';
import type { DenItem, DenItemType, DenLayout, ImageCrop } from '#contract/places/denLayout.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { addHalos, type Halo } from '#rooms/themes/kit/halos.ts';
import { createPartBuilder, type Part } from '#rooms/themes/kit/parts.ts';
import type { RoomKit } from '#rooms/themes/kit/roomKit.ts';
import { createCache } from '#scene/cacheByKey.ts';
import type { Context } from '#scene/painting.ts';
import { SIDES, type Triple } from '#scene/pieces.ts';
import { drawCroppedImage } from '../../drawCroppedImage.ts';
import type { BuildMemory } from './buildMemory.ts';
import { METAL_COLORS } from './colors.ts';
import { createPropMaterials } from './materials.ts';
import { createMovingParts, DASHBOARD_SCREEN_NAME } from './movingParts.ts';

/**
 * Maximum number of lamps that light the room, because each light makes every pixel slower to draw.
 * Further lamps only look lit.
 */
export const GLOW_LIGHT_LIMIT = 6;

type Size = readonly [width: number, height: number];

type GlowLight = {
  readonly at: Triple;
  readonly color: string;
  readonly intensity: number;
  readonly distance: number;
  /** True if the light flickers like a fire. */
  readonly flicker?: boolean;
};

type UploadedPicture = {
  readonly imageUrl: string;
  readonly crop: ImageCrop;
  /** The part of the canvas that the picture fills. Defaults to all of it. */
  readonly rect?: Parameters<typeof drawCroppedImage>[3];
  /** Shown to the people in the den if the picture can't be loaded. */
  readonly failure?: string;
};

type Options = {
  readonly kit: RoomKit;
  readonly den: DenLayout;
  readonly memory: BuildMemory;
  readonly onError: (text: string) => void;
  readonly isDisposed: () => boolean;
};

/**
 * Creates the toolkit for building the pieces of a den. Each piece has its own coordinates, in metres from the centre of
 * its footprint: x along its width, y up, and z towards its front.
 */
export function createPropToolkit({ kit, den, memory, onError, isDisposed }: Options) {
  const geometries = createCache<string, BufferGeometry>();
  const materials = createCache<string, Material>();
  const moving = createMovingParts();
  let lights = 0;

  /**
   * Creates a texture that never changes. It is painted only once for each key, so the key must contain everything that
   * `paint` reads, except for `random`.
   */
  function painted(key: string, [width, height]: Size, paint: (context: Context) => void): CanvasTexture {
    const paintNew = () => kit.canvasTexture(width, paint, height);
    return kit.track(memory.painting(`${key} ${width}x${height}`, kit.random, paintNew));
  }
  /** Creates a texture that can be painted again. Set its `needsUpdate` afterwards. */
  const canvasTexture = ([width, height]: Size, paint: (context: Context) => void): CanvasTexture =>
    kit.canvasTexture(width, paint, height);

  /** Creates an unlit material for screens and lamps. It keeps its painted brightness, whatever the light in the room. */
  const unlit = (parameters: MeshBasicMaterialParameters): MeshBasicMaterial =>
    kit.track(new MeshBasicMaterial({ toneMapped: false, ...parameters }));

  const wood = (color: string): Material =>
    materials.get(`wood ${color}`, () => {
      const grown = kit.surface({ color });
      kit.growWood(grown);
      return grown;
    });

  return {
    /** The den being built. Other code refers to an item by its index in `den.items`. */
    den,
    /**
     * Returns the next random number, which is the same on every client. Pieces must use these numbers in
     * the same order everywhere.
     */
    random: kit.random,
    /** Adds a geometry, material or texture that is disposed together with the den. */
    track: kit.track,
    mesh: kit.mesh,
    material: kit.material,
    surface: kit.surface,
    unlit,
    /** Turns parts into wood with the grain along each part. Cloth, metal and glowing parts stay as they are. */
    wooden: (parts: readonly Part[]): readonly Part[] =>
      parts.map(part => {
        const [shape, size, at, paint, style] = part;
        if (typeof paint !== 'string' || METAL_COLORS.has(paint) || style?.soft || style?.glow) return part;
        return [shape, size, at, wood(paint), style] as Part;
      }),
    /**
     * Returns a glowing material with a strong colour. Parts that only have `glow` are so bright
     * that they look almost white.
     */
    neon: (color: string): Material => materials.get(`neon ${color}`, () => unlit({ color })),
    add: createPartBuilder(kit),
    /** Adds a group for parts that move, lean or turn together. */
    addGroup(parent: Object3D, at: Triple, turn: Triple = [0, 0, 0]): Group {
      const group = new Group();
      group.position.set(...at);
      group.rotation.set(...turn);
      parent.add(group);
      return group;
    },
    /** Merges a group separately, because it is hidden or moved later. */
    keepTogether: kit.keepTogether,
    painted,
    canvasTexture,
    ...moving,

    /** Geometries and materials that several pieces share, created on first use. */
    cachedGeometry: <Shape extends BufferGeometry>(key: string, make: () => Shape): Shape =>
      geometries.get(key, () => kit.track(make())) as Shape,
    cachedMaterial: <Surface extends Material>(key: string, make: () => Surface): Surface =>
      materials.get(key, () => kit.track(make())) as Surface,

    /** Lights the room around a lamp. Returns undefined if the den already has the maximum number of lights. */
    glow(
      parent: Object3D,
      { at, color, intensity, distance, flicker = false }: GlowLight,
    ): PointLight | undefined {
      if (lights === GLOW_LIGHT_LIMIT) return undefined;
      lights++;
      const light = new PointLight(color, intensity, distance, 2);
      light.position.set(...at);
      parent.add(light);
      if (flicker) moving.flickerLights.push(light);
      return light;
    },
    /** Adds the soft glow in the air around a flame or lamp. Halos are cheap to draw, so there is no limit. */
    addHalos: (parent: Object3D, ...halos: readonly Halo[]): void => addHalos(kit, parent, halos),
    /** Adds four legs under the corners of a piece. `x` and `z` are their distance from its middle. */
    addLegs(parent: Group, [x, z, height]: Triple, color: string): void {
      for (const left of SIDES)
        for (const front of SIDES)
          kit.cylinder(0.03, 0.025, height, [left * x, height / 2, front * z], color, parent);
    },
    addDashboardScreen(parent: Group, [width, height]: Size, at: Triple): void {
      const texture = canvasTexture([768, 384], () => undefined);
      moving.dashboardTextures.push(texture);
      const shape = kit.track(new PlaneGeometry(width, height));
      const screen = kit.mesh(shape, unlit({ map: texture }), at, parent);
      screen.name = DASHBOARD_SCREEN_NAME;
    },
    /**
     * Draws an uploaded picture into a texture from `canvasTexture` when it has loaded, or immediately if it already has.
     */
    showPicture(texture: CanvasTexture, { imageUrl, crop, rect, failure }: UploadedPicture): void {
      const image = memory.picture(getMediaUrl(imageUrl));
      const draw = () => {
        const context = texture.image.getContext('2d');
        if (isDisposed() || !context) return;
        drawCroppedImage(context, image, crop, rect);
        texture.needsUpdate = true;
      };
      if (image.complete && image.naturalWidth > 0) draw();
      else {
        image.addEventListener('load', draw);
        image.addEventListener('error', () => {
          if (failure && !isDisposed()) onError(failure);
        });
      }
    },
    ...createPropMaterials(kit, painted),
  };
}

export type PropToolkit = ReturnType<typeof createPropToolkit>;

/** Builds a piece in `group`, in the colour that its owner chose or in the default colour. */
export type PropBuilder = (group: Group, item: DenItem, color: string) => void;
export type PropBuilders = { readonly [Type in DenItemType]?: PropBuilder };
/** Creates the builders of related pieces. Called for each build of a den. */
export type PropFamily = (tools: PropToolkit) => PropBuilders;
