/*
 * Builds the den, a themed room or the plain hall, and keeps a plan of its seats, obstacles and
 * walls. The builders receive a hidden group for colliders, and `measure` turns the meshes in it
 * into obstacles, so it must run after a build and when a den's doorways change. The plan is one
 * shared object whose fields are replaced, so whoever holds it should read the fields anew instead
 * of keeping them.
 */
import { Box3, Group, type Scene } from 'three';
import { setPetObstacles } from '#characters/effects/petObstacles.ts';
import type { DenLayout } from '#contract/places/denLayout.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import { isKeyOf } from '#rules/keys.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import { getMeshes } from '#scene/models.ts';
import { getCurrentDen, setCurrentDen } from '../../currentDen.ts';
import { roomLayoutFor } from '../../roomLayoutFor.ts';
import type { RoomDoors } from '../../session/loungeSession.ts';
import type { LoungeFurnitureKit } from '../../themes/furniture/loungeFurnitureKit.ts';
import type { GameActivityGroup } from '../../themes/gameActivities.ts';
import type { BuiltRoom } from '../../themes/kit/builtRoom.ts';
import type { LoungeSceneSetup } from '../loungeScene.ts';
import { createSeatObstacle, toObstacle } from '../movement/obstacles.ts';
import { createDenSurroundings, type DenSurroundings } from './denSurroundings.ts';
import { buildPlainRoom } from './plainRoom.ts';
import { ROOM_BUILDERS } from './roomBuilders.ts';
import { createEmptyPlan, type RoomPlan } from './roomPlan.ts';
import type { SceneTheme } from './sceneTheme.ts';
import { getSeating } from './seating.ts';

type SurroundingsOptions = {
  readonly scene: Scene;
  readonly theme: SceneTheme;
  readonly doors: Pick<RoomDoors, 'doors' | 'doorsVersion'>;
  readonly setup: Pick<LoungeSceneSetup, 'server' | 'den' | 'onStatus'>;
};

/**
 * `Plain` exists only in the scene, so its layout is looked up as `None`.
 */
const getSeatingFor = (theme: SceneTheme) => getSeating(roomLayoutFor(theme === 'Plain' ? 'None' : theme));

/** Builds everything in a room except the people, and finds the obstacles. */
export function createSurroundings({ scene, theme, doors, setup }: SurroundingsOptions) {
  const colliders = new Group();
  colliders.visible = false;
  scene.add(colliders);
  let built: BuiltRoom | null = null;
  let plain: ReturnType<typeof buildPlainRoom> | null = null;
  let den: DenSurroundings | null = null;

  // The mapped type removes `readonly`, so that `measure` and `readLayout` can replace the fields.
  const plan: { -readonly [Key in keyof RoomPlan]: RoomPlan[Key] } = createEmptyPlan(getSeatingFor(theme));
  function measure(): void {
    // Needs the current seating for the height of the ground. Meshes that yield no obstacle are
    // left out, for pets too.
    const boxes = getMeshes(colliders).flatMap(box => {
      const obstacle = toObstacle(box, plan.seating.ground);
      return obstacle ? [{ box, obstacle }] : [];
    });
    plan.obstacles = [
      ...boxes.map(({ obstacle }) => obstacle),
      ...plan.seating.seats.map(createSeatObstacle),
    ];
    if (!den) {
      // Pets avoid the same obstacles as their owners.
      setPetObstacles(boxes.map(({ box }) => new Box3().setFromObject(box)));
      return;
    }
    plan.furniture = den.measureFurniture();
    const closed = den.closedDoors();
    // Closed doors become plain walls, because the visibility check skips walls with a door. With
    // a solid wall 0, an open door 1 and a closed door 2, the barriers are 0 and 2.
    plan.barriers = (plan.walls ?? []).flatMap((wall, index) =>
      !wall.door || closed.has(index) ? [{ ...wall, door: false }] : [],
    );
  }
  function readLayout(): void {
    // Reads the current den, so a new layout must be stored there first.
    const layout = getCurrentDen();
    plan.seating = getSeatingFor('Den');
    plan.denHalf = denHalfSize(layout);
    plan.walls = layout.walls ?? [];
  }

  // A den without a den setup has no entry in the builders either, and becomes the plain hall.
  if (theme === 'Den' && setup.den) {
    readLayout();
    den = createDenSurroundings({
      scene,
      colliders,
      doors,
      build: setup.den.build,
      onError: setup.onStatus,
      onDoorwaysChange: measure,
    });
  } else if (isKeyOf(ROOM_BUILDERS, theme)) built = ROOM_BUILDERS[theme](scene, colliders, setup.server);
  else plain = buildPlainRoom(scene, colliders);
  measure();

  return {
    plan,
    den,
    /** Resolves when the room's textures and models have loaded; null if it has none. */
    ready: den?.room.ready ?? built?.ready ?? null,
    furnish(kit: LoungeFurnitureKit): void {
      plain?.furnish(kit);
    },
    setOverview(on: boolean): void {
      (den ?? built)?.setOverview(on);
    },
    setGameActivities(groups: readonly GameActivityGroup[]): void {
      built?.setGameActivities?.(groups);
    },
    rebuildDen(layout: DenLayout): void {
      if (!den) return;
      // The order matters: `readLayout` and the den's default for closed doors read the current
      // den, and `measure` needs both the new walls and the rebuilt colliders.
      setCurrentDen(layout);
      readLayout();
      den.rebuild(layout);
      measure();
    },
    update(now: number, own: FloorPoint | null): void {
      den?.room.update?.(now);
      // May call `measure` through `onDoorwaysChange`, so obstacles and barriers can change during
      // a frame.
      den?.moveDoors(own);
      built?.update?.(now);
    },
    dispose(): void {
      for (const room of [den, built, plain]) room?.dispose();
      // The obstacles for pets are kept outside this room, and would otherwise outlive it.
      setPetObstacles([]);
    },
  };
}

export type Surroundings = ReturnType<typeof createSurroundings>;
