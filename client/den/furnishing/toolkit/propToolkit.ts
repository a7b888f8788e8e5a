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
  SRGBColorSpace,
} from 'three';
import type { DenItem, DenItemType, DenLayout, ImageCrop } from '#contract/places/denLayout.ts';
import { ownMediaUrl } from '#core/platform/origins.ts';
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

/** Every light costs each pixel of the room: after so many, lamps only look lit. */
export const GLOW_LIGHT_LIMIT = 6;

type Size = readonly [width: number, height: number];

type GlowLight = {
  readonly at: Triple;
  readonly color: string;
  readonly intensity: number;
  readonly distance: number;
  /** Burns like a fire. */
  readonly flicker?: boolean;
};

type UploadedPicture = {
  readonly imageUrl: string;
  readonly crop: ImageCrop;
  /** The part of the canvas that it fills; all of it when absent. */
  readonly rect?: Parameters<typeof drawCroppedImage>[3];
  /** What the people in the den read if it can't be loaded. */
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
 * What the pieces of one den are built with. A piece works in its own frame: metres from the middle of its footprint on
 * the floor, x along its width, y up, z towards its front.
 */
export function createPropToolkit({ kit, den, memory, onError, isDisposed }: Options) {
  const geometries = createCache<string, BufferGeometry>();
  const materials = createCache<string, Material>();
  const moving = createMovingParts();
  let lights = 0;

  /**
   * A texture that stays as it is painted, and is painted only once as long as the same key is used. The key names
   * everything that `paint` reads, except for `random`.
   */
  function painted(key: string, [width, height]: Size, paint: (context: Context) => void): CanvasTexture {
    const paintNew = () => kit.canvasTexture(width, paint, height);
    const texture = kit.track(memory.painting(`${key} ${width}x${height}`, kit.random, paintNew));
    texture.colorSpace = SRGBColorSpace;
    return texture;
  }
  /** A texture that is painted again later: set its `needsUpdate` after that. */
  function canvasTexture([width, height]: Size, paint: (context: Context) => void): CanvasTexture {
    const texture = kit.canvasTexture(width, paint, height);
    texture.colorSpace = SRGBColorSpace;
    return texture;
  }

  /** A screen or a lamp: as bright as it is painted, whatever the light in the room. */
  const unlit = (parameters: MeshBasicMaterialParameters): MeshBasicMaterial =>
    kit.track(new MeshBasicMaterial({ toneMapped: false, ...parameters }));

  const wood = (color: string): Material =>
    materials.get(`wood ${color}`, () => {
      const grown = kit.surface({ color });
      kit.growWood(grown);
      return grown;
    });

  return {
    /** The den that is built. An item's place in `den.items` is the one by which others speak of it. */
    den,
    /** The next number that all clients draw alike. Pieces that use it must do so in the same order everywhere. */
    random: kit.random,
    /** Has a geometry, material or texture disposed together with the den. */
    track: kit.track,
    mesh: kit.mesh,
    material: kit.material,
    surface: kit.surface,
    unlit,
    /** The same parts made of wood, whose grain runs along each of them: all but what is cloth, metal or light. */
    wooden: (parts: readonly Part[]): readonly Part[] =>
      parts.map(part => {
        const [shape, size, at, paint, look] = part;
        if (typeof paint !== 'string' || METAL_COLORS.has(paint) || look?.soft || look?.glow) return part;
        return [shape, size, at, wood(paint), look] as Part;
      }),
    /** What shines in a full colour. A part that only has `glow` is so bright that it is nearly white. */
    neon: (color: string): Material => materials.get(`neon ${color}`, () => unlit({ color })),
    add: createPartBuilder(kit),
    /** A frame of its own for parts that stand, lean or turn together. */
    addGroup(parent: Object3D, at: Triple, turn: Triple = [0, 0, 0]): Group {
      const group = new Group();
      group.position.set(...at);
      group.rotation.set(...turn);
      parent.add(group);
      return group;
    },
    /** Has a group merged by itself: it is hidden later, or moves. */
    keepTogether: kit.keepTogether,
    painted,
    canvasTexture,
    ...moving,

    /** Shapes and surfaces that several pieces share, made for the first of them. */
    cachedGeometry: <Shape extends BufferGeometry>(key: string, make: () => Shape): Shape =>
      geometries.get(key, () => kit.track(make())) as Shape,
    cachedMaterial: <Surface extends Material>(key: string, make: () => Surface): Surface =>
      materials.get(key, () => kit.track(make())) as Surface,

    /** Lights the room around a lamp; undefined when the den has all the lights that it may have. */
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
    /** The soft light in the air around a flame or a lamp. It costs next to nothing, and has no limit. */
    addHalos: (parent: Object3D, ...halos: readonly Halo[]): void => addHalos(kit, parent, halos),
    /** Four legs under the corners of a piece: how far they are from its middle, and how long. */
    addLegs(parent: Group, [x, z, height]: Triple, color: string): void {
      for (const left of SIDES)
        for (const front of SIDES)
          kit.cylinder(0.03, 0.025, height, [left * x, height / 2, front * z], color, parent);
    },
    /** A screen with the den's dashboard. */
    addDashboardScreen(parent: Group, [width, height]: Size, at: Triple): void {
      const texture = canvasTexture([768, 384], () => undefined);
      moving.dashboardTextures.push(texture);
      const shape = kit.track(new PlaneGeometry(width, height));
      const screen = kit.mesh(shape, unlit({ map: texture }), at, parent);
      screen.name = DASHBOARD_SCREEN_NAME;
    },
    /** Draws somebody's picture into a texture from `canvasTexture` when it arrives, or at once if the room had it before. */
    showPicture(texture: CanvasTexture, { imageUrl, crop, rect, failure }: UploadedPicture): void {
      const image = memory.picture(ownMediaUrl(imageUrl));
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

/** Adds one piece to its group, in the colour that its owner chose or else the usual one. */
export type PropBuilder = (group: Group, item: DenItem, color: string) => void;
export type PropBuilders = { readonly [Type in DenItemType]?: PropBuilder };
/** The builders of pieces that belong together, made anew for each den that is built. */
export type PropFamily = (tools: PropToolkit) => PropBuilders;
