import {
  Mesh,
  MeshBasicMaterial,
  NoBlending,
  NormalBlending,
  type PerspectiveCamera,
  Scene,
  SRGBColorSpace,
  Vector3,
  VideoTexture,
} from 'three';
import { CSS3DObject, CSS3DRenderer } from 'three/addons/renderers/CSS3DRenderer.js';
import { ignoreFailure } from '#core/async.ts';
import { getCurrentDen } from '../../currentDen.ts';
import type { SceneTheme } from '../surroundings/sceneTheme.ts';
import { createIdlePicture } from './idlePicture.ts';
import { createTvSet } from './tvSet.ts';

/** The width of a page on the television, in pixels. */
const PAGE_WIDTH = 960;
const DARK = '#0c1219';

function play(stream: MediaStream) {
  const video = document.createElement('video');
  video.muted = video.playsInline = video.autoplay = true;
  video.srcObject = stream;
  void ignoreFailure(video.play(), 'a screen that cannot start stays dark');
  const texture = new VideoTexture(video);
  texture.colorSpace = SRGBColorSpace;
  return {
    stream,
    texture,
    dispose(): void {
      video.pause();
      video.srcObject = null;
      texture.dispose();
    },
  };
}

type TelevisionOptions = {
  readonly theme: SceneTheme;
  readonly scene: Scene;
  readonly container: HTMLElement;
};

/** The room's television. It shows a shared screen, a page, or an idle picture. */
export function createTelevision({ theme, scene, container }: TelevisionOptions) {
  const idle = createIdlePicture(theme);
  const set = createTvSet(theme);
  const { width, height, depth } = set.screen;
  // The material ignores the light in the room, so that the colours of the picture don't change.
  const material = new MeshBasicMaterial({ color: DARK, toneMapped: false, fog: false });
  const idleMaterial = new MeshBasicMaterial({ map: idle.texture, toneMapped: false, fog: false });
  const screen = new Mesh(set.sheet, material);
  const idleScreen = new Mesh(set.sheet, idleMaterial);
  screen.position.z = depth;
  idleScreen.position.z = depth + 0.015;
  set.group.add(screen, idleScreen);
  scene.add(set.group);

  const pages = new Scene();
  const pageLayer = new CSS3DRenderer();
  Object.assign(pageLayer.domElement.style, { position: 'absolute', inset: '0', pointerEvents: 'none' });
  container.prepend(pageLayer.domElement);
  let page: CSS3DObject | null = null;
  let shared: ReturnType<typeof play> | null = null;

  /** The position of the screen, which changes when a den's owner moves the television. */
  const place = { centre: new Vector3(), facing: new Vector3(), width, height };
  function measure(): void {
    if (theme === 'Den') set.hang(getCurrentDen());
    set.group.updateMatrixWorld(true);
    place.centre.setFromMatrixPosition(screen.matrixWorld);
    place.facing.set(0, 0, 1).transformDirection(set.group.matrixWorld);
    page?.position.copy(place.centre);
    page?.quaternion.copy(set.group.quaternion);
  }
  measure();

  function show(): void {
    material.map = shared?.texture ?? null;
    // A page is behind the canvas, and is visible through a hole in it. The hole must be black, because any other colour
    // would be added to the page.
    material.color.set(page ? '#000000' : shared ? '#ffffff' : DARK);
    material.blending = page ? NoBlending : NormalBlending;
    material.opacity = page ? 0 : 1;
    material.needsUpdate = true;
  }
  function setStream(stream: MediaStream | null): void {
    // Compares the streams, not their ids: after a reconnect, the same screen is a new stream with the same id.
    if (stream === (shared?.stream ?? null)) return;
    shared?.dispose();
    shared = stream && play(stream);
    show();
  }

  /** Rendering also adds a new page to the document, where it loads and plays. */
  function drawPage(camera: PerspectiveCamera): void {
    if (page) pageLayer.render(pages, camera);
  }

  return {
    place,
    measure,
    /** The surfaces of the screen. A pointer can hit either of them. */
    faces: [screen, idleScreen],
    get streamId() {
      return shared?.stream.id ?? '';
    },
    get hasPage() {
      return page !== null;
    },
    setStream,
    /**
     * Adds the page to the document immediately, because a hidden window draws no frames, but people
     * still want to hear the page.
     */
    setPage(element: HTMLElement | null, camera: PerspectiveCamera): void {
      page?.removeFromParent();
      page = null;
      if (element) {
        setStream(null);
        page = new CSS3DObject(element);
        element.style.pointerEvents = 'none';
        page.scale.setScalar(width / PAGE_WIDTH);
        pages.add(page);
        measure();
      }
      show();
      drawPage(camera);
    },
    resize: (viewWidth: number, viewHeight: number) => pageLayer.setSize(viewWidth, viewHeight),
    /**
     * Call this after moving the camera. `isVisible` is false if the camera would see the back of the television,
     * `isHidden` is true if it is behind a wall.
     */
    update(camera: PerspectiveCamera, isVisible: boolean, isHidden: boolean): void {
      set.group.visible = isVisible;
      idleScreen.visible = !page && !shared && !isHidden;
      if (idleScreen.visible) idle.update();
      if (page) page.visible = isVisible;
      drawPage(camera);
    },
    dispose(): void {
      page?.removeFromParent();
      shared?.dispose();
      pageLayer.domElement.remove();
      for (const part of [idle, set, material, idleMaterial]) part.dispose();
    },
  };
}

export type Television = ReturnType<typeof createTelevision>;
