import { DirectionalLight, HemisphereLight, type Object3D, OrthographicCamera, Scene } from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { createLatestCheck, wait } from '#core/async.ts';
import { isReducedMotion } from '#core/settings/motion.ts';
import { createFrameLoop, STILL_INTERVAL_MS } from '#scene/frameLoop.ts';
import type { ViewSize } from '#scene/openCanvas.ts';
import type { CharacterBody } from '../body/characterBody.ts';
import { openStage } from './openStage.ts';
import { createPlatformKit } from './platformKit.ts';
import { getStageHalfHeight, getStageRadius, placeOnStage } from './stageLayout.ts';

const MAX_PEOPLE = 3;
const INTERVAL_MS = 1000 / 24;
const MAX_STEP_SECONDS = 0.08;
/** How far feet are below the point the camera looks at, and how far above it the tallest hat ends. */
const FEET = 0.88;
const HAT = 1.28;
/** Fraction of the view's height below the feet, where the names are. */
const FLOOR = 0.225;
/** Matches the dusk behind the people. */
const PLATFORM_COLOR = '#46346f';
const LOST = 'Character scene paused because graphics became unavailable. Try again.';

type StagePerson = {
  readonly id: string;
  readonly appearance: CharacterAppearance;
};

export type SidebarStage = {
  /** Shows the first three people as soon as their characters are ready. */
  setPeople(people: readonly StagePerson[]): Promise<void>;
  setPaused(paused: boolean): void;
  /** Makes everyone wave if no user is given. */
  wave(userId?: string): void;
  dispose(): void;
};

export type CreateSidebarStage = (
  container: HTMLElement,
  /** Called with an error message when the scene fails later, and with '' when it works again. */
  onError: (message: string) => void,
) => Promise<SidebarStage>;

type StageBody = {
  readonly id: string;
  readonly body: CharacterBody;
  readonly platform: Object3D;
};

const getKey = ({ id, appearance }: StagePerson) => JSON.stringify([id, appearance]);

function countNodes(root: Object3D): number {
  let count = 1;
  for (const child of root.children) count += countNodes(child);
  return count;
}

/**
 * Shows a few people side by side, standing idle. The scene is small and cheap to draw, because it is beside the
 * conversation all evening.
 */
export const createSidebarStage: CreateSidebarStage = async (container, onError) => {
  const { kit, renderer, canvas, followSize, onLost, close } = await openStage(container);
  canvas.ariaHidden = 'true';

  const scene = new Scene();
  const key = new DirectionalLight('#fff0db', 3);
  key.position.set(2, 4, 5);
  const fill = new DirectionalLight('#b7a0ff', 2);
  fill.position.set(-3, 3, -2);
  scene.add(new HemisphereLight('#f0f3ff', '#635771', 2.6), key, fill);
  const camera = new OrthographicCamera(-2, 2, 1.4, -1.4, 0.1, 20);
  camera.position.set(0, 2.2, 6);
  camera.lookAt(0, 0.9, 0);
  const platforms = createPlatformKit(PLATFORM_COLOR);

  const startUpdate = createLatestCheck();
  /** People who are shown or about to be, by `getKey`: another appearance needs another body. */
  const bodies = new Map<string, StageBody>();
  let shown: readonly StageBody[] = [];
  let rowWidth = 0;
  let time = 0;
  let frames = 0;
  let waves = 0;
  let size: ViewSize = { width: 1, height: 1 };
  let nodes = 0;
  let isReady = false;
  let isStill = false;

  function draw(): void {
    if (!isReady) return;
    renderer.render(scene, camera);
    frames += 1;
    canvas.dataset.frames = String(frames);
  }
  /** Animates everyone standing idle. They look around a little, but not in step. */
  function pose(step: number): void {
    for (const [place, { body }] of shown.entries()) {
      body.turnHead(isStill ? 0 : 0.14 * Math.sin(0.35 * time + place), 0);
      body.animate('idle', step);
    }
  }
  /**
   * Pauses drawing until the shaders of new objects have compiled. The last frame stays visible, and the page responsive.
   */
  function prepare(): void {
    const now = countNodes(scene);
    if (now === nodes) return;
    nodes = now;
    isReady = false;
    void renderer.compileAsync(scene, camera).then(() => {
      if (now !== nodes) return;
      isReady = true;
      pose(0);
      draw();
    });
  }
  function aim(): void {
    const aspect = size.width / size.height;
    const halfHeight = getStageHalfHeight(shown.length, rowWidth, aspect);
    // Keep the feet above the names, unless this cuts off a hat.
    const up = Math.max(HAT - halfHeight, halfHeight - FEET - 2 * FLOOR * halfHeight);
    camera.top = up + halfHeight;
    camera.bottom = up - halfHeight;
    camera.right = halfHeight * aspect;
    camera.left = -camera.right;
    camera.updateProjectionMatrix();
    draw();
  }
  function move(step: number): void {
    prepare();
    const wasStill = isStill;
    isStill = isReducedMotion();
    canvas.dataset.motion = isStill ? 'still' : 'idle';
    // People who stand still are only drawn again when a model has loaded.
    if (isStill && wasStill) return;
    if (!isStill) time += step;
    pose(isStill ? 0 : step);
    draw();
  }
  const loop = createFrameLoop({
    intervalMs: () => (isReducedMotion() ? STILL_INTERVAL_MS : INTERVAL_MS),
    maxStepSeconds: MAX_STEP_SECONDS,
    draw: move,
    onChange(isRunning) {
      canvas.dataset.paused = String(!isRunning);
    },
  });
  onLost(isLost => {
    if (isLost) loop.setPaused(true);
    // Makes `prepare` compile the shaders again.
    nodes = 0;
    onError(isLost ? LOST : '');
  });
  followSize(now => {
    size = now;
    aim();
  });

  function makeBody({ id, appearance }: StagePerson): StageBody {
    const radius = getStageRadius(appearance.pet > 0);
    const body = kit.create(appearance, { petStageRadius: radius });
    // The pet's name would be too small to read here.
    if (body.petTag) body.petTag.visible = false;
    return { id, body, platform: platforms.create(radius) };
  }
  function remove({ body, platform }: StageBody): void {
    scene.remove(body.object, platform);
    body.dispose();
  }
  function show(people: readonly StagePerson[]): void {
    const keys = people.map(getKey);
    for (const [key, one] of bodies)
      if (!keys.includes(key)) {
        bodies.delete(key);
        remove(one);
      }
    shown = keys.flatMap(key => bodies.get(key) ?? []);
    const { places, width } = placeOnStage(
      people.map(({ appearance }) => getStageRadius(appearance.pet > 0)),
    );
    for (const [place, { body, platform }] of shown.entries()) {
      const { x, yaw } = places[place] ?? { x: 0, yaw: 0 };
      body.object.position.x = platform.position.x = x;
      body.object.rotation.y = yaw;
      body.animate('idle', 0);
      scene.add(body.object, platform);
    }
    rowWidth = width;
    canvas.dataset.people = shown.map(({ id }) => id).join();
    canvas.dataset.appearances = JSON.stringify(people.map(({ appearance }) => appearance));
    prepare();
    aim();
  }
  return {
    async setPeople(all) {
      const isLatest = startUpdate();
      const people = all.slice(0, MAX_PEOPLE);
      for (const person of people) {
        const key = getKey(person);
        if (bodies.has(key)) continue;
        await kit.prepare(person.appearance);
        if (!isLatest()) return;
        bodies.set(key, makeBody(person));
        // Let the page handle input in between: the user may be typing.
        await wait(0);
      }
      if (isLatest()) show(people);
    },
    setPaused: loop.setPaused,
    wave(userId) {
      if (isReducedMotion() || !loop.isRunning()) return;
      waves += 1;
      canvas.dataset.waves = String(waves);
      for (const { id, body } of shown) if (!userId || id === userId) body.emote('wave');
    },
    dispose() {
      startUpdate();
      nodes = 0;
      loop.dispose();
      bodies.forEach(remove);
      platforms.dispose();
      close();
    },
  };
};
