import { type Object3D, type Ray, type Scene, Vector3 } from 'three';
import type { RoomAvatar } from '#contract/loungeHub.ts';
import { isReducedMotion } from '#core/settings/motion.ts';
import type { LoungeSession, Place } from '../../session/loungeSession.ts';
import type { RoomCamera } from '../camera/roomCamera.ts';
import type { AvatarUserInfo } from '../loungeScene.ts';
import { isWallBetween } from '../movement/wallBetween.ts';
import type { ScenePart } from '../scenePart.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import { type Avatar, type AvatarView, createAvatar } from './avatar.ts';
import { type BodyKit, createBodyQueue } from './bodies/bodyQueue.ts';
import { createJoinPulses } from './joinPulses.ts';
import { findPetPlace } from './pets/petPlaces.ts';
import { createCameraTiles } from './signs/cameraTiles.ts';
import { createSignPictures } from './signs/signs.ts';

type SceneAvatarsSetup = {
  readonly scene: Scene;
  /** Carries what tests read: `joinPulses`, `usingTablet`. */
  readonly canvas: HTMLCanvasElement;
  readonly session: LoungeSession;
  readonly plan: RoomPlan;
  /** While `isScreenFocused`, nobody's tags are shown. */
  readonly camera: Pick<RoomCamera, 'camera' | 'view' | 'hidesOwnBody' | 'isScreenFocused'>;
  /** Where the user's own avatar is: not where the server has it. Null until it is there. */
  ownPlace(): Place | null;
  userInfo(userId: string): AvatarUserInfo;
  /** Settles when a new body can be drawn without a halt: show it then, and the old one until then. */
  compile(object: Object3D): Promise<void>;
};

/** Somebody whom a ray meets, and how far away. */
type PickedAvatar = { readonly userId: string; readonly distance: number };

/** The people of a room. `update` runs after the own avatar has moved and before the camera follows it. */
export type SceneAvatars = ScenePart & {
  /** Bodies come from this kit as soon as it is loaded. The scene disposes it, after the avatars. */
  setBodies(kit: BodyKit): void;
  /** The nearest person on a ray; never the user. */
  pick(ray: Ray): PickedAvatar | null;
  showChat(userId: string, text: string): void;
  setCameraFeeds(feeds: ReadonlyMap<string, MediaStream>): void;
  /** While a mirror is drawn: no tags, and the user's own body also in first person. */
  setMirrored(on: boolean): void;
  /** How many are there, and how many of them have a body. */
  readonly count: number;
  readonly bodies: number;
};

const PICK_RADIUS = 0.4;
/** A head with its hair and hat. */
const HEAD_RADIUS = 0.42;
/** How often the pets of people who sit look for a place. */
const PET_PLACE_MS = 400;

/** Draws the people of a room, their pets, and what floats over them. */
export function createSceneAvatars(setup: SceneAvatarsSetup): SceneAvatars {
  const { scene, canvas, session, plan, camera, ownPlace, userInfo } = setup;
  const avatars = new Map<string, Avatar>();
  const bodies = createBodyQueue(setup.compile);
  const tiles = createCameraTiles();
  const pictures = createSignPictures();
  const pulses = createJoinPulses(scene, canvas);
  let petPlacesAt = 0;
  let isTabletOut: boolean | null = null;
  /** For each of the mirrors that are being drawn: one may be seen in another. */
  const unmirror: (() => void)[][] = [];
  const onRay = new Vector3();

  function come(avatar: RoomAvatar, isLater: boolean, now: number): Avatar {
    const created = createAvatar({ scene, session, plan, bodies, tiles, pictures, userInfo }, avatar);
    avatars.set(avatar.connectionId, created);
    if (isLater && !isReducedMotion()) pulses.add(avatar, plan.seating.ground(avatar.x, avatar.z), now);
    return created;
  }

  function followedBy(connectionId: string): Vector3 | null {
    const followed = session.petFollows.get(connectionId);
    if (!followed) return null;
    for (const [id, { userId, place }] of avatars)
      if (userId === followed && id !== connectionId) return place;
    return null;
  }

  /** From above one sees over a den's walls. */
  const isBehindWall = ({ place }: Avatar) =>
    camera.view === 'follow' && isWallBetween(plan.walls, camera.camera.position, place);

  /** People walk through each other, and nobody wants to see a head from inside. */
  function isAtEye({ place, crown }: Avatar): boolean {
    const { x, y, z } = camera.camera.position;
    return y < crown.y + 0.1 && Math.hypot(x - place.x, z - place.z) < HEAD_RADIUS;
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
    view.isBodyHidden = isOwn ? camera.hidesOwnBody() : isAtEye(shown);
    view.isBehindWall = !isOwn && isBehindWall(shown);
    view.areSignsHidden = view.isBodyHidden || view.isBehindWall || camera.isScreenFocused;
    view.petFollows = followedBy(avatar.connectionId);
    shown.update(avatar, isOwn ? ownPlace() : null, view);
    if (isOwn && avatar.usingTablet !== isTabletOut) {
      isTabletOut = avatar.usingTablet;
      canvas.dataset.usingTablet = String(isTabletOut);
    }
  }

  /** Finds out where the pets of people who sit may rest; each keeps clear of those before it. */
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
        findPetPlace(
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
      // People who are there when the user comes, or comes back, are not announced.
      const isLater = avatars.has(session.self?.connectionId ?? '');
      for (const avatar of session.avatars.values())
        show(avatars.get(avatar.connectionId) ?? come(avatar, isLater, now), avatar);
      // While the connection is away nobody is known, the user included: they all stay as they were.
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
      pulses.update(step, now);
      bodies.update();
    },
    pick(ray) {
      let nearest: PickedAvatar | null = null;
      for (const [connectionId, avatar] of avatars) {
        const { userId, place, crown } = avatar;
        // Who is not drawn is in nobody's way.
        const isUnseen = isBehindWall(avatar) || isAtEye(avatar);
        if (connectionId === session.self?.connectionId || isUnseen) continue;
        if (ray.distanceSqToSegment(place, crown, onRay) > PICK_RADIUS ** 2) continue;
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
      if (on) unmirror.push([...avatars.values()].map(avatar => avatar.bare()));
      else for (const dress of unmirror.pop() ?? []) dress();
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
