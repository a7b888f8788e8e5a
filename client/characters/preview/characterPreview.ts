import { BoxGeometry, MathUtils, Mesh, MeshStandardMaterial, PerspectiveCamera, Scene, Vector3 } from 'three';
import { OrbitControls } from 'three/addons/controls/OrbitControls.js';
import { isReducedMotion } from '#core/settings/motion.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import { createContactShadows } from '#scene/contactShadows.ts';
import { createFrameLoop, STILL_INTERVAL_MS } from '#scene/frameLoop.ts';
import { type CharacterBody, type CharacterPose, USUAL_HEIGHT } from '../body/characterBody.ts';
import { SEAT_EDGE } from '../body/motion/seatedLegs.ts';
import type { LightMood } from '../stage/lightMoods.ts';
import { lightScene } from '../stage/lightScene.ts';
import { openStage } from '../stage/openStage.ts';
import { createPlatformKit } from '../stage/platformKit.ts';
import { PET_STAGE_RADIUS } from '../stage/stageLayout.ts';
import type { BackdropId } from './backdrops.ts';
import { createBackdropView } from './backdropView.ts';
import { createGaze } from './gaze.ts';
import { getNeckHeight } from './neckHeight.ts';
import { standOnGround } from './standOnGround.ts';
import { createThumbnails } from './thumbnails.ts';

const PLATFORM_RADIUS = 0.75;
const SHADOW_WIDTH = 1.5;
const SEAT_HEIGHT = 0.55;
const SEAT_DEPTH = 0.6;
const EYE_LEVEL = 0.92;
const NEAREST = 1.6;
const FARTHEST = 6;
/** The camera turns towards the face when it is closer than this. */
const CLOSE = 4;
/** Distance from the top of a head to the middle of its face, as a fraction of the head's height. */
const FACE = 0.53;
/** Height of a large head from the neck up, in metres. The camera can get closer to smaller heads. */
const LARGE_HEAD = 0.55;
const MAX_STEP_SECONDS = 0.05;

export type PreviewOptions = {
  /** Maximum frames per second. Defaults to the display's refresh rate. */
  readonly maxFps?: number;
  /**
   * Set this if the element has its own ground near the bottom. The character stands there without a platform, and
   * always fits into the view.
   */
  readonly hasGround?: boolean;
  /**
   * Keeps the character still for people who prefer reduced motion. Leave this out where users choose
   * poses, which they must see.
   */
  readonly heedsMotion?: boolean;
  /** Called when the WebGL context is lost. Open a new preview then: this one may stay empty. */
  readonly onLost?: () => void;
};

export type CharacterPreview = Awaited<ReturnType<typeof createCharacterPreview>>;

/** Shows one character in an element. Rejects if 3D isn't available or models can't be loaded. */
export async function createCharacterPreview(
  container: HTMLElement,
  { maxFps, hasGround = false, heedsMotion = false, onLost }: PreviewOptions = {},
) {
  const view = await openStage(container);
  const { kit, renderer, canvas, followSize, close } = view;
  view.onLost(isLost => isLost && onLost?.());

  const scene = new Scene();
  const setLighting = lightScene(scene);
  const camera = new PerspectiveCamera(32, 1, 0.1, 25);
  camera.position.set(2.4, 1.5, 3.8);
  const controls = new OrbitControls(camera, canvas);
  controls.target.set(0, EYE_LEVEL, 0);
  controls.enablePan = false;
  controls.minDistance = NEAREST;
  controls.maxDistance = FARTHEST;
  controls.minPolarAngle = 0.16 * Math.PI;
  controls.maxPolarAngle = 0.65 * Math.PI;
  controls.autoRotate = true;
  controls.autoRotateSpeed = 0.65;
  controls.enableDamping = true;

  const platforms = createPlatformKit();
  const platform = platforms.create(PLATFORM_RADIUS);
  const seat = new Mesh(
    new BoxGeometry(0.65, 0.1, SEAT_DEPTH),
    new MeshStandardMaterial({ color: '#596681', roughness: 0.8 }),
  );
  seat.position.set(0, 0.5, SEAT_EDGE - SEAT_DEPTH / 2);
  seat.visible = false;
  const shadows = createContactShadows();
  const shadow = shadows.create(SHADOW_WIDTH);
  platform.visible = !hasGround;
  shadow.visible = hasGround;
  scene.add(platform, shadow, seat);

  // Shaders for characters take a while to compile. An invisible body gets this done in advance, without blocking the page.
  // It stays until the end, because shaders are freed with the last body that uses them.
  const warmUpBody = kit.create(null);
  scene.add(warmUpBody.object);
  await renderer.compileAsync(scene, camera);
  scene.remove(warmUpBody.object);

  const backdrop = createBackdropView(scene);
  const gaze = createGaze();
  const { thumbnail, petThumbnail, dispose: endThumbnails } = createThumbnails(renderer, kit);

  let body: CharacterBody | null = null;
  let shown = '';
  let framedParts = 0;
  let pose: CharacterPose = 'idle';

  const previous: CharacterBody[] = [];
  function draw(): void {
    renderer.render(scene, camera);
    for (const gone of previous.splice(0)) gone.dispose();
  }
  let nextDraw = 0;
  /** Draws once before the next frame, however many changes there were, even if the loop is paused. */
  function redraw(): void {
    cancelAnimationFrame(nextDraw);
    nextDraw = requestAnimationFrame(draw);
  }
  const getMiddle = (shown: CharacterBody) => EYE_LEVEL + 0.45 * (shown.labelOffset ?? 0);
  /**
   * How much higher than the middle of the body the face is, and how far the camera's target has already risen towards it.
   */
  let faceOver = 0;
  let targetLift = 0;
  function findFace(shown: CharacterBody): void {
    // The top of the head, without a hat.
    const top = Math.min(shown.getHeadTop(new Vector3()).y, USUAL_HEIGHT + (shown.labelOffset ?? 0));
    const size = top - (getNeckHeight(shown.object) ?? top - LARGE_HEAD);
    faceOver = top - FACE * size - getMiddle(shown);
    controls.minDistance = NEAREST * MathUtils.clamp(size / LARGE_HEAD, 0.5, 1);
  }
  /** Aims the camera at the face from nearby, and at the whole body from further away. The viewing angle stays the same. */
  function aim(): void {
    if (hasGround) return;
    const near = MathUtils.clamp((CLOSE - controls.getDistance()) / (CLOSE - controls.minDistance), 0, 1);
    const further = near * faceOver - targetLift;
    controls.target.y += further;
    camera.position.y += further;
    targetLift += further;
  }
  function takePose(): void {
    if (body) {
      body.object.position.y = pose === 'sit' ? SEAT_HEIGHT : 0;
      body.animate(pose, 0);
      findFace(body);
    }
    aim();
    // Aims the camera even if the loop is paused.
    controls.update(0);
    redraw();
  }

  /** Fits the camera to the body, and again whenever another part of it has loaded. */
  function frameBody(): void {
    if (!body || body.object.children.length === framedParts) return;
    framedParts = body.object.children.length;
    if (hasGround) standOnGround(body, camera, controls.target);
    else findFace(body);
  }

  const interval = maxFps ? 1000 / maxFps : 0;
  const isStill = () => heedsMotion && isReducedMotion();
  const loop = createFrameLoop({
    intervalMs: () => (isStill() ? STILL_INTERVAL_MS : interval),
    maxStepSeconds: MAX_STEP_SECONDS,
    draw(step) {
      frameBody();
      aim();
      controls.update(step);
      gaze.update(body, controls.getAzimuthalAngle(), isStill() ? 1 : step);
      body?.animate(pose, isStill() ? 0 : step);
      draw();
    },
  });

  followSize(({ width, height }) => {
    camera.aspect = width / height;
    camera.updateProjectionMatrix();
    backdrop.resize(camera.aspect);
    framedParts = 0;
    draw();
  });

  return {
    /** Does nothing if this appearance is already shown. */
    setAppearance(given: unknown): void {
      const appearance = normalizeAppearance(given);
      const look = JSON.stringify(appearance);
      if (look === shown) return;
      shown = container.dataset.appearance = look;
      if (body) {
        // Dispose this body only after drawing the next one. Until then it keeps the shaders that both use.
        scene.remove(body.object);
        previous.push(body);
        body = null;
      }
      const radius = appearance.pet ? PET_STAGE_RADIUS : PLATFORM_RADIUS;
      platform.scale.set(radius, 1, radius);
      body = kit.create(appearance, { petStageRadius: radius });
      scene.add(body.object);
      controls.target.y = getMiddle(body) + targetLift;
      framedParts = 0;
      body.animate(pose, 0);
      frameBody();
      takePose();
    },
    setPose(next: CharacterPose): void {
      pose = next;
      seat.visible = pose === 'sit';
      takePose();
    },
    emote: (name: string): boolean => body?.emote(name) ?? false,
    lookAt: gaze.lookAt,
    setPaused: loop.setPaused,
    setAutoRotate(turns: boolean): void {
      controls.autoRotate = turns;
    },
    setBackdrop(id: BackdropId): void {
      backdrop.show(id);
      shadow.visible = hasGround || id !== 'none';
      platform.visible = !shadow.visible;
      redraw();
    },
    setLighting(id: LightMood): void {
      setLighting(id);
      redraw();
    },
    /** Multiplies the camera's distance by a factor. Below 1, the camera moves closer. */
    zoom(factor: number): void {
      const away = new Vector3().subVectors(camera.position, controls.target).multiplyScalar(factor);
      camera.position.copy(controls.target).add(away.clampLength(controls.minDistance, FARTHEST));
      takePose();
    },
    /** Returns the current view as a data URL. */
    snapshot(): string {
      draw();
      return canvas.toDataURL('image/png');
    },
    thumbnail,
    petThumbnail,
    dispose(): void {
      endThumbnails();
      loop.dispose();
      cancelAnimationFrame(nextDraw);
      controls.dispose();
      for (const any of [...previous, body, warmUpBody]) any?.dispose();
      platforms.dispose();
      shadows.dispose();
      seat.geometry.dispose();
      seat.material.dispose();
      backdrop.dispose();
      close();
    },
  };
}
