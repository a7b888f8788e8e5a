import { Group, type Material, Mesh, PlaneGeometry } from 'three';
import { seededLcg } from '#rooms/themes/kit/seededLcg.ts';
import type { DenSite } from '../shell/site.ts';
import { PANE_HEIGHT, PANE_MIDDLE, type WindowWall } from '../shell/windowWall.ts';
import { plantGround } from './ground.ts';
import { paintScenery, SCENERY_SIZE } from './paintScenery.ts';
import { paintWeather, scatterParticles, WEATHER_SIZE } from './paintWeather.ts';
import { getDaylight, isNightSky } from './sky.ts';

/** Fixed, so that every window of every den shows the same trees. */
const SEED = 4242;
const BACKDROP_HEIGHT = 9;
/** Distance from the wall to the painted scenery, in metres. */
const DISTANCE = 3.5;
/** Pixels per unit of the coordinates used for painting. */
const DETAIL = 2;
const [WIDTH, HEIGHT] = SCENERY_SIZE;

export type WindowView = {
  /** Moves the clouds, the weather and everything else outside. */
  update(): void;
  setOverview(on: boolean): void;
};

/**
 * Creates the view behind the windows. All walls share it: painted scenery, some land in front of it, and moving things
 * drawn over both. In the view from above, all this is hidden, and the panes show a picture of it instead.
 */
export function createWindowView(
  { den, half, kit, tools }: DenSite,
  sky: string,
  walls: readonly WindowWall[],
): WindowView {
  if (walls.length === 0) return { update: () => undefined, setOverview: () => undefined };
  const { view } = den;
  const weather = den.weather ?? null;
  const random = seededLcg(SEED);
  const backdrop = tools.painted(`scenery ${view} ${sky}`, [DETAIL * WIDTH, DETAIL * HEIGHT], context => {
    context.scale(DETAIL, DETAIL);
    paintScenery(context, { view, sky, random });
  });
  backdrop.anisotropy = 4;
  // Painting the scenery uses random numbers, but reusing a cached painting doesn't. Reset them here, so that everything
  // else looks the same in both cases.
  random.state = SEED;
  const ground = plantGround(tools, { view, light: getDaylight(view, sky), wall: half, random });
  const particles = scatterParticles(random);

  const started = performance.now();
  const [overlayWidth, overlayHeight] = WEATHER_SIZE;
  const overlay = tools.canvasTexture([DETAIL * overlayWidth, DETAIL * overlayHeight], painting =>
    painting.scale(DETAIL, DETAIL),
  );
  const context = overlay.image.getContext('2d');
  function paint(t: number): void {
    if (!context) return;
    paintWeather(context, { t, view, weather, particles, isNight: isNightSky(sky), now: new Date() });
    overlay.needsUpdate = true;
  }
  paint(0);

  const width = Math.max(22, 2 * half + 10);
  const layers = [
    tools.unlit({ map: backdrop }),
    tools.unlit({ map: overlay, transparent: true, depthWrite: false }),
  ];
  const sheet = kit.track(new PlaneGeometry(width, BACKDROP_HEIGHT));
  const outside: Group[] = [];
  const panes: Group[] = [];

  /** Creates the geometry of a window pane that shows its part of the painted view. */
  function paneShape(x: number, w: number): PlaneGeometry {
    const pane = kit.track(new PlaneGeometry(w, PANE_HEIGHT));
    const [places, uvs] = [pane.getAttribute('position'), pane.getAttribute('uv')];
    for (let corner = 0; corner < places.count; corner++)
      uvs.setX(corner, 0.5 - (x - places.getX(corner)) / ((width * 12) / 22));
    return pane;
  }
  function addLayers(
    parent: Group,
    shape: PlaneGeometry,
    [x, y, z]: readonly [number, number, number],
    gap: number,
  ) {
    layers.forEach((material: Material, layer) => {
      const mesh = new Mesh(shape, material);
      mesh.position.set(x, y, z - layer * gap);
      mesh.rotation.y = Math.PI;
      parent.add(mesh);
    });
  }

  for (const { frame, windows } of walls) {
    const land = new Group();
    addLayers(land, sheet, [0, 2.2, half + DISTANCE], 0.05);
    land.add(...ground.map(mesh => mesh.clone()));
    const glass = new Group();
    glass.visible = false;
    for (const { x, w } of windows) addLayers(glass, paneShape(x, w), [x, PANE_MIDDLE, half + 0.015], 0.002);
    frame.add(land, glass);
    outside.push(land);
    panes.push(glass);
  }

  return {
    update: () => paint((performance.now() - started) / 1000),
    setOverview(on) {
      for (const land of outside) land.visible = !on;
      for (const pane of panes) pane.visible = on;
    },
  };
}
