/*
 * Builds a lounge's 3D scene, runs its frame loop and returns the functions through which the page
 * controls it. Parts are created in order of dependence, and those that need disposal are
 * registered as soon as they exist, so a failure halfway can still be undone. Many parts share the
 * avatar's current place, which they read through a function because it changes and can be null.
 * The loop moves the avatar first, then the camera, then whatever depends on the view, and draws
 * near the end.
 */
import { Scene } from 'three';
import { createFrameLoop } from '#scene/frameLoop.ts';
import { createRoomAudio } from '../themes/audio/roomAudio.ts';
import { isTableDecor } from '../themes/kit/tableDecor.ts';
import { createSceneAvatars } from './avatars/sceneAvatars.ts';
import { createRoomCamera } from './camera/roomCamera.ts';
import { createUserControls } from './controls/userControls.ts';
import type { CreateLoungeScene, LoungeScene, LoungeSceneSetup } from './loungeScene.ts';
import { createOwnAvatar } from './movement/ownAvatar.ts';
import { createSeatMarkers } from './movement/seatMarkers.ts';
import { loadArtwork } from './surroundings/artwork.ts';
import { setAtmosphere } from './surroundings/atmosphere.ts';
import { getSceneTheme } from './surroundings/roomBuilders.ts';
import { createSurroundings } from './surroundings/surroundings.ts';
import { createTelevision } from './television/television.ts';
import { createTvReach } from './television/tvReach.ts';
import { createPointing } from './uses/pointing.ts';
import { createDiagnostics } from './view/diagnostics.ts';
import { createMirrors } from './view/mirrors.ts';
import { openPicture } from './view/picture.ts';
import { createViewport } from './view/viewport.ts';

/** Maximum time step of one frame, so that people don't jump ahead after a pause. */
const MAX_STEP_SECONDS = 0.05;
const PICTURE_LOST = '3D rendering stopped. Close the lounge to return to the regular voice view.';

/**
 * Registers a part for disposal and returns it with its own type, so that a creation call can
 * simply be wrapped.
 */
type Keep = <Part extends { dispose(): void }>(part: Part) => Part;

/**
 * May throw at any step. The parts registered by then are disposed by the caller. Some callbacks
 * below use constants that are declared further down, so they must not run before those lines have
 * been reached.
 */
function openScene(setup: LoungeSceneSetup, keep: Keep): Omit<LoungeScene, 'dispose'> {
  const { container, session, onStatus } = setup;
  const theme = getSceneTheme(setup.theme);
  const picture = keep(openPicture(container, theme, setup.onFirstPicture));
  const { canvas, renderer } = picture;
  // If the theme resolves to `Plain`, the attribute holds the name that was asked for instead.
  canvas.dataset.roomTheme = theme === 'Plain' ? setup.theme : theme;

  const sounds = keep(createRoomAudio(setup.theme, onStatus));
  const scene = new Scene();
  keep(setAtmosphere(theme, scene, renderer));
  const surroundings = keep(createSurroundings({ scene, theme, doors: session, setup }));
  const { plan, den } = surroundings;
  const television = keep(createTelevision({ theme, scene, container }));
  // `onKit` reads `avatars`, which is created further down. Calling it synchronously would throw,
  // so the kit has to arrive later.
  keep(loadArtwork({ canvas, surroundings, onKit: kit => avatars.setBodies(kit.characters), onStatus }));
  const { place: screen } = television;

  const own = createOwnAvatar({ session, plan, sounds, onStatus });
  const getOwnPosition = () => own.place;
  const camera = keep(
    createRoomCamera({
      canvas,
      theme,
      room: plan,
      who: getOwnPosition,
      screen,
      onViewChange(view) {
        surroundings.setOverview(view === 'overview');
        setup.onViewChange?.(view);
      },
      onScreenFocusChange(isFocused) {
        // A focused screen needs the cursor, and `release` also drops held keys so that the avatar
        // doesn't walk on.
        if (isFocused) userControls.release();
        setup.onScreenFocusChange?.(isFocused);
      },
    }),
  );
  const viewport = createViewport(camera.camera, container);
  const { userInfo } = setup;
  const avatars = keep(
    createSceneAvatars({
      compile: object => picture.compile(object, camera.camera, scene),
      scene,
      canvas,
      session,
      plan,
      camera,
      getOwnPosition,
      userInfo,
    }),
  );
  const markers = keep(createSeatMarkers({ scene, plan, session, own, camera }));
  const pointing = createPointing({ scene, camera, viewport, avatars, markers, television });
  const userControls = keep(
    createUserControls({
      setup,
      theme,
      canvas,
      session,
      surroundings,
      own,
      camera,
      viewport,
      pointing,
      sounds,
    }),
  );
  const tvReach = createTvReach({
    theme,
    plan,
    camera,
    viewport,
    screen,
    own: getOwnPosition,
    onGain: setup.onTvGain,
    onAnchor: setup.onTvAnchor,
  });
  // Looks up the mirrors at each call, so that it doesn't hold on to those of a den that has since
  // been rebuilt.
  const mirrors = createMirrors({ camera, avatars, mirrors: () => den?.room.mirrors ?? [] });

  const diagnostics = createDiagnostics(canvas, () => {
    // Without a place, the coordinates are reported as blanks and the user as not seated.
    const { x, z, seat } = own.place ?? { x: '', z: '', seat: null };
    const { frame, calls, triangles } = renderer.info.render;
    return {
      avatars: avatars.count,
      animatedAvatars: avatars.bodies,
      localX: x,
      localZ: z,
      seated: seat !== null,
      seatDots: markers.shown,
      frames: frame,
      drawCalls: calls,
      triangles,
      denBuilds: den?.builds ?? '',
      ...camera.describe(),
      screenStream: television.streamId,
      youtube: television.hasPage,
    };
  });

  // All three take the new size before the draw, or that frame would have the old proportions. A
  // size of 1600 by 800 gives the camera an aspect ratio of 2.
  picture.followSize(({ width, height }) => {
    viewport.resize(width, height);
    television.resize(width, height);
    camera.resize(width / height);
    // Resizing clears the canvas, so draw the next frame immediately.
    picture.draw(scene, camera.camera, performance.now());
  });
  picture.onLost(isLost => onStatus(isLost ? PICTURE_LOST : ''));
  // Not awaited, so the loop starts and the scene is returned without waiting for the
  // surroundings.
  void picture.show(scene, camera.camera, surroundings.ready);

  keep(
    createFrameLoop({
      // A function, so that a later change of the picture's interval takes effect.
      intervalMs: () => picture.intervalMs,
      maxStepSeconds: MAX_STEP_SECONDS,
      isMain: true,
      // The order matters. The avatar moves before the camera that follows it, prompts need the
      // camera's final position, and the television uses what `tvReach` has just worked out. After
      // a pause of 2 seconds, `step` is still only 0.05.
      draw(step, now) {
        // Uses the place from before this frame's move.
        surroundings.update(now, own.place);
        userControls.move(step, now);
        markers.update();
        avatars.update(step, now);
        camera.update(step, now);
        userControls.updatePrompts(now);
        tvReach.update();
        television.update(camera.camera, tvReach.isShown(), tvReach.isHidden());
        mirrors.update();
        picture.draw(scene, camera.camera, now);
        diagnostics.update(now);
      },
    }),
  );

  return {
    // Takes client coordinates and returns null if they don't hit an avatar.
    pickAvatar: (clientX, clientY) => avatars.pick(pointing.aim(clientX, clientY))?.userId ?? null,
    snapshot() {
      // Keeps the seat dots out of the picture.
      markers.hide();
      return picture.snapshot(scene, camera.camera);
    },
    sitOrStand: userControls.sitOrStand,
    interact: userControls.interact,
    setView: camera.setView,
    setFirstPerson: camera.setFirstPerson,
    setScreenFocus: camera.setScreenFocus,
    setTableFocus(focus) {
      // Leaving the table doesn't capture the mouse again.
      if (focus) userControls.release();
      camera.setTable(focus);
    },
    setSoundsEnabled: sounds.setEnabled,
    tableSound: sounds.table,
    setCameraFeeds: avatars.setCameraFeeds,
    showChat: avatars.showChat,
    setGameActivities: surroundings.setGameActivities,
    setDen(layout) {
      // Keeps the decoration under a game board hidden in the rebuilt den.
      const away = scene.getObjectsByProperty('visible', false).filter(isTableDecor);
      surroundings.rebuildDen(layout);
      // The rebuild can replace objects, so the hidden ones are found again by name. A name that
      // no longer exists yields an empty list, which `flatMap` drops: of two hidden parts with one
      // gone, only the other is hidden.
      for (const part of away.flatMap(({ name }) => scene.getObjectByName(name) ?? [])) part.visible = false;
      // The television, the camera and the uses depend on the den's contents, so they are
      // refreshed only after the rebuild.
      television.measure();
      camera.measureRoom();
      // Reads the current den rather than `layout`, so that has to be the new one by now.
      userControls.findUses();
    },
    // This and the next two functions do nothing in a room without a den.
    setDenDashboard: (text, canOpen) => den?.setDashboard(text, canOpen),
    setDenMusic: playing => den?.setMusicPlaying(playing),
    denEffect: (kind, itemIndex) => den?.room.effect(kind, itemIndex),
    setScreen: television.setStream,
    setVideoElement: element => television.setPage(element, camera.camera),
    setTablePointer: userControls.setTablePointer,
    addObject: object => scene.add(object),
    removeObject: object => scene.remove(object),
    // Affects only the first object with this name, and ignores an unknown name.
    setNamedVisible(name, visible) {
      const object = scene.getObjectByName(name);
      if (object) object.visible = visible;
    },
    project: viewport.project,
    setInputEnabled: userControls.setInputEnabled,
    // The keyboard accepts keys aimed at the canvas even while a panel is open. `preventScroll`
    // keeps the page from jumping to it.
    focus: () => canvas.focus({ preventScroll: true }),
    resumeMouseLook: userControls.resumeMouseLook,
  };
}

/**
 * Returns a complete scene or throws, with nothing left registered in either case once `dispose`
 * has run.
 */
export const createLoungeScene: CreateLoungeScene = setup => {
  const kept: { dispose(): void }[] = [];
  /** Disposes the parts in reverse order, because each part may use those created before it. */
  function dispose(): void {
    // `splice(0)` empties the list first, so a second call finds nothing to dispose. With a
    // picture and then sounds registered, the sounds go first.
    for (const part of kept.splice(0).reverse()) part.dispose();
  }
  try {
    const scene = openScene(setup, part => {
      kept.push(part);
      return part;
    });
    return { ...scene, dispose };
  } catch (failure) {
    // Undoes the parts that were already created, then passes the failure on to the caller.
    dispose();
    throw failure;
  }
};
