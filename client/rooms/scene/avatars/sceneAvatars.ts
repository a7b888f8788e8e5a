import { type Object3D, type Ray, type Scene, Vector3 } from 'three';
import type { RoomAvatar } from '#contract/loungeHub.ts';
import { isReducedMotion } from '#core/settings/motion.ts';
import type { AvatarPosition, LoungeSession } from '../../session/loungeSession.ts';
import type { RoomCamera } from '../camera/roomCamera.ts';
import type { AvatarUserInfo } from '../loungeScene.ts';
import { isWallBetween } from '../movement/wallBetween.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import { type Avatar, type AvatarView, createAvatar } from './avatar.ts';
import { type BodyKit, createBodyQueue } from './bodies/bodyQueue.ts';
import { createJoinPulses } from './joinPulses.ts';
import { findPetPosition } from './pets/petPosition.ts';
import { createCameraTiles } from './signs/cameraTiles.ts';
import { createSignPictures } from './signs/signs.ts';

type SceneAvatarsSetup = {
  readonly scene: Scene;
  /** For tests, the canvas gets the data attributes `joinPulses` and `usingTablet`. */
  readonly canvas: HTMLCanvasElement;
  readonly session: LoungeSession;
  readonly plan: RoomPlan;
  /** While `isScreenFocused`, no name tags are shown. */
  readonly camera: Pick<RoomCamera, 'camera' | 'view' | 'hidesOwnBody' | 'isScreenFocused'>;
  /** Returns the actual position of the user's own avatar, which the server may not know yet. Null until it is loaded. */
  getOwnPosition(): AvatarPosition | null;
  userInfo(userId: string): AvatarUserInfo;
  /** Resolves when a new body can be drawn without a stutter. Keep the old one until then. */
  compile(object: Object3D): Promise<void>;
};

type PickedAvatar = { readonly userId: string; readonly distance: number };

/**
 * The avatars of the people in a room. Call `update` after the user's avatar has moved and before the camera follows it.
 */
export type SceneAvatars = {
  /** `step` is the time since the last frame in seconds, `now` the page's monotonic clock in milliseconds. */
  update(step: number, now: number): void;
  /** Call this when the kit that creates the bodies has loaded. The scene disposes the kit after the avatars. */
  setBodies(kit: BodyKit): void;
  /** Returns the nearest person on a ray, but never the user. */
  pick(ray: Ray): PickedAvatar | null;
  showChat(userId: string, text: string): void;
  setCameraFeeds(feeds: ReadonlyMap<string, MediaStream>): void;
  /**
   * Call this with true before drawing a mirror, and with false afterwards. In between, name tags are hidden, and the
   * user's own body is visible even in first person.
   */
  setMirrored(on: boolean): void;
  /** The number of avatars, and how many of them already have a body. */
  readonly count: number;
  readonly bodies: number;
  dispose(): void;
};

const PICK_RADIUS = 0.4;
/** The radius of a head with its hair and hat, in metres. */
const HEAD_RADIUS = 0.42;
/** Time between two searches for places where the pets of seated people can rest. */
const PET_PLACE_MS = 400;

export function createSceneAvatars(setup: SceneAvatarsSetup): SceneAvatars {
  const { scene, canvas, session, plan, camera, getOwnPosition, userInfo } = setup;
  const avatars = new Map<string, Avatar>();
  const bodies = createBodyQueue(setup.compile);
  const tiles = createCameraTiles();
  const pictures = createSignPictures();
  const pulses = createJoinPulses(scene, canvas);
  let petPlacesAt = 0;
  let isTabletOut: boolean | null = null;
  /** Functions that restore the avatars, one list for each mirror being drawn. A mirror may be visible in another one. */
  const unmirror: (() => void)[][] = [];
  const onRay = new Vector3();

  function addAvatar(avatar: RoomAvatar, isLater: boolean, now: number): Avatar {
    const created = createAvatar({ scene, session, plan, bodies, tiles, pictures, userInfo }, avatar);
    avatars.set(avatar.connectionId, created);
    if (isLater && !isReducedMotion()) pulses.add(avatar, plan.seating.ground(avatar.x, avatar.z), now);
    return created;
  }

  function getPetTarget(connectionId: string): Vector3 | null {
    const followed = session.petFollows.get(connectionId);
    if (!followed) return null;
    for (const [id, { userId, place }] of avatars)
      if (userId === followed && id !== connectionId) return place;
    return null;
  }

  /** False in the view from above, where people are visible over a den's walls. */
  const isBehindWall = ({ place }: Avatar) =>
    camera.view === 'follow' && isWallBetween(plan.walls, camera.camera.position, place);

  /** True if the camera is inside a person's head, which happens because people can walk through each other. */
  function isInsideHead({ place, headTop }: Avatar): boolean {
    const { x, y, z } = camera.camera.position;
    return y < headTop.y + 0.1 && Math.hypot(x - place.x, z - place.z) < HEAD_RADIUS;
  }

  const view: AvatarView = {
    step: 0,
    now: 0,
    isBodyHidden: false,
    areSignsHidden: false,
    isBehindWall: false,
    petFollows: null,
  };
  function show(shown: Avatar, avatar: RoomAvatar): void {
    const isOwn = avatar.connectionId === session.self?.connectionId;
    view.isBodyHidden = isOwn ? camera.hidesOwnBody() : isInsideHead(shown);
    view.isBehindWall = !isOwn && isBehindWall(shown);
    view.areSignsHidden = view.isBodyHidden || view.isBehindWall || camera.isScreenFocused;
    view.petFollows = getPetTarget(avatar.connectionId);
    shown.update(avatar, isOwn ? getOwnPosition() : null, view);
    if (isOwn && avatar.usingTablet !== isTabletOut) {
      isTabletOut = avatar.usingTablet;
      canvas.dataset.usingTablet = String(isTabletOut);
    }
  }

  /** Finds places for the pets of seated people. Each pet keeps its distance from the previous ones. */
  function placePets(): void {
    const all = [...avatars.values()];
    const taken = new Set(all.map(({ seat }) => seat));
    for (const avatar of all) {
      const { seat, place, heading, petScale } = avatar;
      if (seat === null || !avatar.hasPet) {
        avatar.setPetPlace(null);
        continue;
      }
      const others = all.filter(other => other !== avatar);
      avatar.setPetPlace(
        findPetPosition(
          plan,
          { x: place.x, z: place.z, heading, seat, isLying: plan.seating.lying(seat) },
          {
            petScale,
            people: others.map(other => other.place),
            pets: others.flatMap(other => other.petPlace ?? []),
            isTaken: other => taken.has(other),
          },
        ),
      );
    }
  }

  return {
    get count() {
      return avatars.size;
    },
    get bodies() {
      let count = 0;
      for (const { hasBody } of avatars.values()) if (hasBody) count += 1;
      return count;
    },
    setBodies: bodies.open,
    update(step, now) {
      view.step = step;
      view.now = now;
      // Doesn't announce people who were already there when the user joined or reconnected.
      const isLater = avatars.has(session.self?.connectionId ?? '');
      for (const avatar of session.avatars.values())
        show(avatars.get(avatar.connectionId) ?? addAvatar(avatar, isLater, now), avatar);
      // While offline, the session's list is empty and doesn't even contain the user. All avatars stay as they were.
      const isAway = session.avatars.size === 0;
      for (const [connectionId, avatar] of avatars)
        if (!isAway && !session.avatars.has(connectionId)) {
          avatar.dispose();
          avatars.delete(connectionId);
        }
      if (now - petPlacesAt > PET_PLACE_MS) {
        petPlacesAt = now;
        placePets();
      }
      pulses.update(now);
      bodies.update();
    },
    pick(ray) {
      let nearest: PickedAvatar | null = null;
      for (const [connectionId, avatar] of avatars) {
        const { userId, place, headTop } = avatar;
        // People who aren't visible can't be clicked.
        const isUnseen = isBehindWall(avatar) || isInsideHead(avatar);
        if (connectionId === session.self?.connectionId || isUnseen) continue;
        if (ray.distanceSqToSegment(place, headTop, onRay) > PICK_RADIUS ** 2) continue;
        const distance = onRay.distanceTo(ray.origin);
        if (!nearest || distance < nearest.distance) nearest = { userId, distance };
      }
      return nearest;
    },
    showChat(userId, text) {
      const speaker = [...avatars.values()].find(avatar => avatar.userId === userId);
      speaker?.say(text, performance.now());
    },
    setCameraFeeds: tiles.set,
    setMirrored(on) {
      if (on) unmirror.push([...avatars.values()].map(avatar => avatar.prepareForMirror()));
      else for (const restore of unmirror.pop() ?? []) restore();
    },
    dispose() {
      bodies.dispose();
      for (const avatar of avatars.values()) avatar.dispose();
      avatars.clear();
      tiles.dispose();
      pictures.dispose();
      pulses.dispose();
    },
  };
}
