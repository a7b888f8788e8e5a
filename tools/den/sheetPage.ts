/*
 * Builds furniture one item at a time, each in a new scene with its own floor, back wall and
 * lights, and shows its pictures under a caption. The item comes first and its animations are run
 * forward, because its measured bounds then decide where the wall stands, whether a shadow lies
 * below and how far away the camera goes. One renderer and one camera serve the whole sheet, so
 * each view is captured right after its render, before the next one replaces it.
 */
import {
  Box3,
  Color,
  DirectionalLight,
  Group,
  HemisphereLight,
  type Object3D,
  PerspectiveCamera,
  PointLight,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import { wait } from '../../client/core/async.ts';
import { floorLayers } from '../../client/den/furnishing/floorLayers.ts';
import { createTurntables } from '../../client/den/furnishing/living/turntables.ts';
import { placeItem } from '../../client/den/furnishing/placeItem.ts';
import { createPropBuilders } from '../../client/den/furnishing/props/propBuilders.ts';
import { createShowcaseProps } from '../../client/den/furnishing/showcase/showcaseProps.ts';
import { createBuildMemory } from '../../client/den/furnishing/toolkit/buildMemory.ts';
import { isKeptSeparate } from '../../client/den/furnishing/toolkit/movingParts.ts';
import { createPropToolkit } from '../../client/den/furnishing/toolkit/propToolkit.ts';
import { createRoomKit } from '../../client/rooms/themes/kit/roomKit.ts';
import { createFilmGrade } from '../../client/scene/filmGrade.ts';
import type { DenItem, DenLayout } from '../../contract/places/denLayout.ts';
import { DEN_CATALOG } from '../../rules/den/furniture/catalog.ts';
import { defaultDen } from '../../rules/den/presets.ts';
import { getPicture, showFigure } from '../pictures/showFigure.ts';

const STEP = 0.05;
/**
 * Radians around the upright axis: 0 looks from the front, 0.7 from about 40 degrees towards +x.
 */
const TURNS = [0, 0.7];

type Sheet = {
  readonly items: readonly DenItem[];
  readonly seconds: number;
  /** Width and height of each picture. */
  readonly size: number;
  readonly night: boolean;
  readonly music: boolean;
};

/** Builds a corner of a den with one piece of furniture. */
async function furnish(item: DenItem, { seconds, night, music }: Sheet) {
  const scene = new Scene();
  scene.background = new Color('#202725');
  const root = new Group();
  scene.add(root);
  const den: DenLayout = { ...defaultDen(), items: [item] };
  const kit = createRoomKit(root, new Group(), 7331);
  const memory = createBuildMemory();
  const tools = createPropToolkit({ kit, den, memory, onError: console.log, isDisposed: () => false });
  const showcase = createShowcaseProps(tools, { root, wallHeight: 3.4, ceilingDecor: [] });
  // Showcase builders are spread last, so they win where both sets know the same type.
  const build = { ...createPropBuilders(tools), ...showcase.builders }[item.type];
  if (!build) return null;
  const piece = placeItem(kit, tools, build, item);
  showcase.setMusicPlaying(music);
  createTurntables(tools, true).setPlaying(music);
  for (const paint of tools.arcadeScreens) paint(1 + Math.round(seconds / 0.09));
  for (let tick = 1; tick < 20; tick++) for (const burn of tools.fires) burn(tick);
  // Time passes in small steps instead of one jump. Even 0 seconds gives one tick, and 0.1 gives
  // three: at 0, 0.05 and 0.1.
  for (let time = 0; time <= seconds; time += STEP) showcase.tick(time, STEP);
  // Nothing has been rendered yet, so the world matrices must be brought up to date before the
  // bounds are measured.
  piece.updateMatrixWorld(true);
  const bounds = new Box3();
  piece.traverse((part: Object3D & { isMesh?: boolean }) => {
    // Light effects don't count towards the size. They are the only parts that are never culled.
    if (part.isMesh && part.frustumCulled) bounds.expandByObject(part);
  });
  // The wall moves back for parts that reach behind the catalogue's depth: with d = 0.6 and a part
  // at z = -0.35, it uses -0.35 instead of -0.3.
  const back = DEN_CATALOG[item.type].wall ? Math.min(-DEN_CATALOG[item.type].d / 2, bounds.min.z) : -1.6;
  kit.box([9, 0.1, 9], [0, -0.05, 0], '#b98d5e');
  kit.box([9, 3.4, 0.1], [0, 1.7, back - 0.055], '#3d6558');
  const { w, d } = DEN_CATALOG[item.type];
  // Items that begin 0.1 or more above the floor get no shadow.
  if (bounds.min.y < 0.1)
    kit.contactShadow(0, 0, w * 1.1, d * 1.2).position.y = floorLayers([item])[0]?.shadow ?? 0;

  kit.batch(isKeptSeparate, 'Den');

  // Night dims the sun to 0.66 but the lamp only to 3.3, so the lamp dominates.
  const strength = night ? 0.3 : 1;
  const sun = new DirectionalLight('#fff1d9', 2.2 * strength);
  sun.position.set(-4, 6, 7);
  const lamp = new PointLight('#ffd6a0', 6 * (night ? 0.55 : 1), 14, 2);
  lamp.position.set(0.6, 2.3, 2.5);
  scene.add(sun, lamp, new HemisphereLight('#e4f0f3', '#64705a', 1.8 * strength));
  // Waits for images to load.
  await wait(50);
  return { scene, bounds, kit };
}

/** Draws each piece of a sheet from two sides. */
export async function drawFurniture(sheet: Sheet): Promise<void> {
  const renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true });
  renderer.setSize(sheet.size, sheet.size);
  renderer.setPixelRatio(1);
  renderer.toneMapping = createFilmGrade();
  renderer.toneMappingExposure = 1.1;
  const camera = new PerspectiveCamera(30, 1, 0.1, 60);
  for (const item of sheet.items) {
    const started = performance.now();
    const room = await furnish(item, sheet);
    if (!room) {
      console.log(`${item.type} has no builder yet.`);
      continue;
    }
    const took = Math.round(performance.now() - started - 50);
    const middle = room.bounds.getCenter(new Vector3());
    // A 30 degree view holds a sphere from about 1.93 times its diameter, so 1.95 box diagonals
    // fit the item at any turn. The minimum of 0.7 keeps the camera off tiny items.
    const away = Math.max(0.7, room.bounds.getSize(new Vector3()).length()) * 1.95;
    const pictures = TURNS.map(turn => {
      camera.position.set(Math.sin(turn) * away, 0.22 * away, Math.cos(turn) * away).add(middle);
      camera.lookAt(middle);
      renderer.render(room.scene, camera);
      return getPicture(renderer);
    });
    // The draw count is that of the last render, the angled view, because three.js resets it with
    // each render.
    showFigure(`${item.type} · ${took} ms · ${renderer.info.render.calls} draws`, ...pictures);
    room.kit.dispose();
  }
}
