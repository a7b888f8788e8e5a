import type { Group, Object3D } from 'three';
import type { DenRoomController } from '#rooms/scene/denRoom.ts';
import { VISITOR_BOARD_TEXT } from '../../panels/radar/radar.ts';
import type { WindowView } from '../outside/windowView.ts';
import type { InteriorDoor } from '../shell/door.ts';
import type { DenSite } from '../shell/site.ts';
import { getSharedSeconds } from '../showcase/showcaseKit.ts';
import type { ShowcaseProps } from '../showcase/showcaseProps.ts';
import { DASHBOARD_SCREEN_NAME } from '../toolkit/movingParts.ts';
import { createDoorMotion } from './doors.ts';
import { animateFires } from './fires.ts';
import type { Hints } from './hints.ts';
import { paintDashboardScreen } from './paintDashboard.ts';
import { runEvery } from './runEvery.ts';
import { createTurntables } from './turntables.ts';

/** Height of the interior walls in the view from above, as a fraction of their full height. */
const LOWERED = 0.12;

type DenParts = {
  readonly site: DenSite;
  readonly root: Group;
  readonly colliders: Group;
  readonly doors: readonly InteriorDoor[];
  readonly showcase: ShowcaseProps;
  readonly hints: Hints;
  readonly view: WindowView;
  /** The interior walls. They are lowered in the view from above. */
  readonly walls: Group;
  /** Parts that would hide the room in the view from above. */
  readonly overhead: readonly Object3D[];
  /** True for reduced motion: only movement that carries information remains. */
  readonly isStill: boolean;
};

/** Runs everything that moves in a den, and returns the controls that the scene uses after the build. */
export function createDenLife(parts: DenParts): Omit<DenRoomController, 'dispose'> {
  const { site, root, showcase, hints, view, isStill } = parts;
  const { tools } = site;
  const doors = createDoorMotion(parts);
  const turntables = createTurntables(tools, isStill);
  let isMusicPlaying = false;
  let frame = 0;
  const paintArcades = () => {
    frame++;
    for (const paint of tools.arcadeScreens) paint(frame);
  };

  let dashboard = { text: VISITOR_BOARD_TEXT, canOpen: false };
  let paintedMinute = -1;
  function paintDashboard(): void {
    paintedMinute = new Date().getMinutes();
    for (const texture of tools.dashboardTextures) {
      const context = texture.image.getContext('2d');
      if (context) paintDashboardScreen(context, dashboard);
      texture.needsUpdate = true;
    }
  }
  function setDashboard(text: string, canOpen: boolean): void {
    dashboard = { text, canOpen };
    paintDashboard();
    root.traverse(part => {
      if (part.name === DASHBOARD_SCREEN_NAME) part.userData.denDashboard = canOpen;
    });
    hints.showDashboard(canOpen);
  }

  const moving: readonly ((now: number) => void)[] = [
    animateFires(tools, isStill),
    runEvery(isStill ? 1000 : 50, step => showcase.tick(getSharedSeconds(), step)),
    runEvery(0, showcase.drawFrame),
    runEvery(130, () => isMusicPlaying && hints.paintMusic()),
    runEvery(0, turntables.update),
    runEvery(0, doors.update),
    // The dashboard shows a clock, so repaint it every minute.
    runEvery(1000, () => new Date().getMinutes() !== paintedMinute && paintDashboard()),
    ...(isStill ? [] : [runEvery(80, view.update), runEvery(90, paintArcades), hints.bob]),
  ];

  showcase.tick(getSharedSeconds(), 0);
  paintArcades();
  setDashboard(dashboard.text, dashboard.canOpen);
  return {
    ready: Promise.resolve(),
    mirrors: tools.mirrors,
    update(now) {
      for (const move of moving) move(now);
    },
    setDashboard,
    setMusicPlaying(on) {
      isMusicPlaying = on;
      showcase.setMusicPlaying(on);
      turntables.setPlaying(on);
      hints.showMusic(on);
    },
    effect: showcase.effect,
    setDoors: (closed, animate = true, from = null) => doors.set(closed, animate, from),
    setOverview(on) {
      parts.walls.scale.y = on ? LOWERED : 1;
      for (const part of parts.overhead) part.visible = !on;
      view.setOverview(on);
    },
  };
}
