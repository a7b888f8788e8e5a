/*
 * Turns a den's layout into a three.js room and returns its controller. The shell comes first,
 * then lights and furniture; after that, meshes are merged, clickable parts are marked and the
 * view outside the windows is added. All steps work on one `DenSite`, which carries the layout,
 * the mood and the shared tools. Builds in the same scene also share a memory, so disposing of one
 * den has to consider the next.
 */
import { Group, type Object3D, type Scene } from 'three';
import type { WallName } from '#contract/places/denLayout.ts';
import { isReducedMotion } from '#core/settings/motion.ts';
import type { BuildDenRoom, DenMarks, DenRoomController } from '#rooms/scene/denRoom.ts';
import { createRoomKit } from '#rooms/themes/kit/roomKit.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import { DEN_MOODS } from '#rules/den/room/styles.ts';
import { denWindows } from '#rules/den/room/windows.ts';
import { furnish } from './furnish.ts';
import { createDenLife } from './living/denLife.ts';
import { createHints } from './living/hints.ts';
import { getSkyColor } from './outside/sky.ts';
import { createWindowView } from './outside/windowView.ts';
import { createPropBuilders } from './props/propBuilders.ts';
import { hangCeiling } from './shell/ceiling.ts';
import { layFloor } from './shell/floor.ts';
import { buildInteriorWalls } from './shell/interiorWalls.ts';
import { lightRoom } from './shell/lights.ts';
import { buildOuterWalls } from './shell/outerWalls.ts';
import { type DenSite, WALL_HEIGHT } from './shell/site.ts';
import { createWallpaper } from './shell/wallpaper.ts';
import { createWindowWalls } from './shell/windowWall.ts';
import { createShowcaseProps } from './showcase/showcaseProps.ts';
import { type BuildMemory, createBuildMemory } from './toolkit/buildMemory.ts';
import { isKeptSeparate } from './toolkit/movingParts.ts';
import { createPropToolkit } from './toolkit/propToolkit.ts';

const SEED = 7331;

/** Wait before deleting a den's textures. The next build, which may share them, has been drawn by then. */
const NEXT_DRAWN_MS = 1000;

/** The outer walls, each with its rotation about y. */
const SIDES: readonly (readonly [wall: WallName, turn: number])[] = [
  ['S', 0],
  ['E', Math.PI / 2],
  ['N', Math.PI],
  ['W', -Math.PI / 2],
];

/** Data that the builds of a den share. It lasts as long as the den's scene. */
const buildMemories = new WeakMap<Scene, BuildMemory>();
/**
 * The first build in a scene creates the memory, and later builds in that scene get the same one.
 */
function getMemory(scene: Scene): BuildMemory {
  const memory = buildMemories.get(scene) ?? createBuildMemory();
  buildMemories.set(scene, memory);
  return memory;
}

/** Builds the south wall and all other walls with windows, each in its own group. Returns those that have windows. */
function glazeWalls(site: DenSite, buildWall: ReturnType<typeof createWindowWalls>) {
  const windows = denWindows(site.den);
  // `at` also counts the sides that are skipped, so each side has a fixed height: S 0, E 0.002, N
  // 0.004 and W 0.006.
  return SIDES.flatMap(([side, turn], at) => {
    const own = windows.filter(({ wall }) => wall === side);
    if (own.length === 0 && side !== 'S') return [];
    // Slightly higher than the previous wall, because the land outside overlaps at the corners.
    const wall = { frame: site.kit.group(0, 0, turn, at * 0.002), windows: own };
    buildWall(wall);
    return own.length > 0 ? [wall] : [];
  });
}

function buildShell(site: DenSite, hour: number) {
  const { den, half, kit } = site;
  const wallpaper = createWallpaper(site);
  layFloor(site);
  const crowns = buildOuterWalls(site, wallpaper, new Set(denWindows(den).map(({ wall }) => wall)));
  const interior = buildInteriorWalls(site, wallpaper);
  // It counts as day from 7:00 to 17:59.
  const glazed = glazeWalls(site, createWindowWalls(site, wallpaper, hour >= 7 && hour < 18));
  // Each pass adds two opposite pairs' halves: one wall along x and one along z. With `half` = 5,
  // a collider is centred at 5.1 and 0.2 thick, so it spans 5.0 to 5.2. Its inner face is exactly
  // at the room's edge and takes up no floor.
  for (const side of [-1, 1]) {
    const [length, away] = [2 * half, side * (half + 0.1)];
    kit.collider([length, WALL_HEIGHT, 0.2], [0, WALL_HEIGHT / 2, away]);
    kit.collider([0.2, WALL_HEIGHT, length], [away, WALL_HEIGHT / 2, 0]);
  }
  return { ...interior, crowns, glazed, ceiling: hangCeiling(site) };
}

/** Marks what a click on the group does. Call this after merging, which creates new meshes. */
const mark = (group: Group, marks: DenMarks) =>
  group.traverse(part => {
    Object.assign(part.userData, marks);
  });

export const buildDenRoom: BuildDenRoom = (scene, colliders, den, onError) => {
  const root = new Group();
  root.name = 'den';
  const memory = getMemory(scene);
  // Tells later whether another build has started in this scene since this one.
  const isLatest = memory.startBuild();
  const kit = createRoomKit(root, colliders, SEED, undefined, memory);
  kit.shareColors();
  let isDisposed = false;
  // `isDisposed` is passed as a function, because the tools outlive this line and have to see the
  // current value, not the initial false.
  const tools = createPropToolkit({ kit, den, memory, onError, isDisposed: () => isDisposed });
  function dispose(): void {
    isDisposed = true;
    // Shapes are freed at once, but materials only after the delay, since the next build may share
    // their textures.
    kit.disposeShapes();
    setTimeout(() => {
      kit.disposeMaterials();
      // If a newer build has started in the meantime, the memory is in its hands, and it ends its
      // own build.
      if (isLatest()) memory.endBuild();
    }, NEXT_DRAWN_MS);
  }

  function build(): DenRoomController {
    const mood = DEN_MOODS[den.mood] ?? DEN_MOODS.warm;
    const site: DenSite = { den, mood, half: denHalfSize(den), kit, tools };
    // Read once, so that the light in the windows and the colour of the sky belong to the same
    // hour.
    const hour = new Date().getHours();
    const { ceiling, crowns, walls, dressings, doors, glazed } = buildShell(site, hour);
    lightRoom(site);

    // Passed on while still empty and read only for `overhead` below, so it includes whatever is
    // added during furnishing.
    const ceilingDecor: Object3D[] = [];
    const showcase = createShowcaseProps(tools, { root, wallHeight: WALL_HEIGHT, ceilingDecor });
    const hints = createHints(tools);
    // Showcase builders come last and therefore replace ordinary ones for the same type.
    const furniture = furnish(site, { ...createPropBuilders(tools), ...showcase.builders }, hints);

    kit.batch(isKeptSeparate, 'Den');
    for (const { group, marks } of furniture.marked) mark(group, marks);
    // `index` is the door's position in the layout's `walls`. Every part of a leaf gets it, so a
    // click on any of its meshes leads to the right door.
    for (const { index, leaves } of doors) for (const leaf of leaves) mark(leaf, { denDoor: index });

    const view = createWindowView(site, getSkyColor(hour, mood.sky), glazed);
    memory.endBuild();
    // Ambient occlusion already darkens the corners, so only people cast shadows.
    root.traverse(part => {
      part.castShadow = false;
    });
    // Added only now, so that a failure in an earlier step leaves the scene as it was.
    scene.add(root);
    const overhead = [ceiling, crowns, dressings, furniture.hung, ...ceilingDecor];
    const parts = { site, root, colliders, doors, showcase, hints, view, walls, overhead };
    return { ...createDenLife({ ...parts, isStill: isReducedMotion() }), dispose };
  }

  try {
    return build();
  } catch (failure) {
    // The caller gets no controller to dispose of if the build fails, so whatever was already
    // created has to be released here.
    dispose();
    throw failure;
  }
};
