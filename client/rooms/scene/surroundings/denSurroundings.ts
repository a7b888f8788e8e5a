import { Box3, Group, type Scene } from 'three';
import { setPetObstacles } from '#characters/effects/petObstacles.ts';
import type { DenLayout } from '#contract/places/denLayout.ts';
import { styledDoorWalls } from '#rules/den/room/walls.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import { getCurrentDen } from '../../currentDen.ts';
import type { RoomDoors } from '../../session/loungeSession.ts';
import type { BuildDenRoom, DenRoomController } from '../denRoom.ts';

type DenOptions = {
  readonly scene: Scene;
  readonly colliders: Group;
  readonly doors: Pick<RoomDoors, 'doors' | 'doorsVersion'>;
  readonly build: BuildDenRoom;
  readonly onError: (text: string) => void;
  readonly onDoorwaysChange: () => void;
};

/**
 * The den, without the people in it. Its owner may rebuild it during a visit, so doors, music and dashboard are
 * set again after each build.
 */
export function createDenSurroundings(options: DenOptions) {
  const { scene, doors, build, onError, onDoorwaysChange } = options;
  const colliders = new Group();
  options.colliders.add(colliders);
  let room: DenRoomController;
  let doorsVersion = 0;
  let isOverview = false;
  let isMusicPlaying = false;
  let dashboard = { text: '', canOpen: false };
  let builds = 0;

  /** All doors are closed until the server has sent their state. */
  const closedDoors = () => doors.doors ?? styledDoorWalls(getCurrentDen());

  function buildRoom(den: DenLayout): void {
    room = build(scene, colliders, den, onError);
    room.setDoors(closedDoors(), false);
    doorsVersion = doors.doorsVersion;
  }
  function disposeRoom(): void {
    room.dispose();
    for (const old of scene.children.filter(({ name }) => name === 'den')) old.removeFromParent();
    colliders.clear();
  }
  buildRoom(getCurrentDen());

  return {
    get room() {
      return room;
    },
    /** How often the den has been rebuilt. */
    get builds() {
      return builds;
    },
    closedDoors,
    rebuild(den: DenLayout): void {
      builds += 1;
      disposeRoom();
      buildRoom(den);
      room.setMusicPlaying(isMusicPlaying);
      room.setDashboard(dashboard.text, dashboard.canOpen);
      room.setOverview(isOverview);
    },
    /** Measures the furniture, so that pets can avoid it. */
    measureFurniture(): readonly Box3[] {
      const boxes = colliders.children.map(piece => new Box3().setFromObject(piece));
      setPetObstacles(boxes);
      return boxes;
    },
    canOpenDashboard: () => dashboard.canOpen,
    setDashboard(text: string, canOpen: boolean): void {
      dashboard = { text, canOpen };
      room.setDashboard(text, canOpen);
    },
    setMusicPlaying(on: boolean): void {
      isMusicPlaying = on;
      room.setMusicPlaying(on);
    },
    setOverview(on: boolean): void {
      isOverview = on;
      room.setOverview(on);
    },
    /** Updates the doors if they have changed. They open away from the user. */
    moveDoors(from: FloorPoint | null): void {
      if (doorsVersion === doors.doorsVersion) return;
      doorsVersion = doors.doorsVersion;
      if (room.setDoors(closedDoors(), true, from)) onDoorwaysChange();
    },
    dispose(): void {
      disposeRoom();
      setPetObstacles([]);
    },
  };
}

export type DenSurroundings = ReturnType<typeof createDenSurroundings>;
