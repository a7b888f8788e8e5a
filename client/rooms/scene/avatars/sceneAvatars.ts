import { Group, type Object3D, type Ray, type Scene, Vector3 } from 'three';
import type { CharacterBody, CharacterKit } from '#characters/body/characterBody.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { LoungeSession, Place } from '../../session/loungeSession.ts';
import { lerpAngle, motionSpeed, sampleMotion } from '../../session/motion.ts';
import type { RoomCamera } from '../camera/roomCamera.ts';
import type { AvatarUserInfo } from '../loungeScene.ts';
import type { ScenePart } from '../scenePart.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';

export type SceneAvatarsSetup = {
  readonly scene: Scene;
  /** Carries what tests read: `joinPulses`, `usingTablet`. */
  readonly canvas: HTMLCanvasElement;
  readonly session: LoungeSession;
  readonly plan: RoomPlan;
  /** Its `isFirstPerson()` hides the own body; while `isScreenFocused`, nobody's tags are shown. */
  readonly camera: RoomCamera;
  /** Where the user's own avatar is: not where the server has it. Null until it is there. */
  ownPlace(): Place | null;
  userInfo(userId: string): AvatarUserInfo;
  /** Settles when a new body can be drawn without a halt: show it then, and the old one until then. */
  compile(object: Object3D): Promise<void>;
};

/** Somebody whom a ray meets, and how far away. */
export type PickedAvatar = { readonly userId: string; readonly distance: number };

/** The people of a room. `update` runs after the own avatar has moved and before the camera follows it. */
export type SceneAvatars = ScenePart & {
  /** Bodies come from this kit as soon as it is loaded. The scene disposes it, after the avatars. */
  setBodies(create: CharacterKit['create']): void;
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

type Entry = {
  readonly userId: string;
  readonly group: Group;
  body: CharacterBody | null;
  walkingUntil: number;
};

/** Others are drawn this much in the past, between two reports of where they were. */
const DELAY_MS = 120;
const WALKS_ABOVE = 0.35;
const HEAD = 2.3;
const PICK_RADIUS = 0.4;

export function createSceneAvatars(setup: SceneAvatarsSetup): SceneAvatars {
  const { scene, session, plan, camera, ownPlace } = setup;
  const entries = new Map<string, Entry>();
  let create: CharacterKit['create'] | null = null;
  const foot = new Vector3();
  const head = new Vector3();
  const onRay = new Vector3();

  function remove(connectionId: string, { group, body }: Entry): void {
    body?.dispose();
    group.removeFromParent();
    entries.delete(connectionId);
  }
  async function show(entry: Entry, body: CharacterBody): Promise<void> {
    entry.body = body;
    await setup.compile(body.object);
    if (entry.body === body) entry.group.add(body.object);
  }
  function place({ group }: Entry, { x, z }: FloorPoint, heading: number, seat: number | null): void {
    const { seating } = plan;
    group.position.set(x, seat === null ? seating.ground(x, z) : seating.height(seat), z);
    group.rotation.y = lerpAngle(group.rotation.y, heading, 1);
  }

  return {
    get count() {
      return entries.size;
    },
    get bodies() {
      let bodies = 0;
      for (const { body } of entries.values()) if (body) bodies += 1;
      return bodies;
    },
    setBodies(from) {
      create = from;
    },
    update(step, now) {
      for (const [connectionId, avatar] of session.avatars) {
        const isOwn = connectionId === session.self?.connectionId;
        let entry = entries.get(connectionId);
        if (!entry) {
          entry = { userId: avatar.userId, group: new Group(), body: null, walkingUntil: 0 };
          entries.set(connectionId, entry);
          scene.add(entry.group);
        }
        if (!entry.body && create) {
          void show(entry, create(avatar.appearance, { tablet: avatar.usingTablet }));
        }
        const source = (isOwn && ownPlace()) || avatar;
        const seat = source.seat !== null && plan.seating.seats[source.seat] ? source.seat : null;
        const motion = isOwn || seat !== null ? undefined : session.motion.get(connectionId);
        const spot = (motion && sampleMotion(motion, now - DELAY_MS)) ?? source;
        const { group } = entry;
        const speed = motion
          ? motionSpeed(motion, now - DELAY_MS)
          : Math.hypot(spot.x - group.position.x, spot.z - group.position.z) / Math.max(step, 0.001);
        if (speed > WALKS_ABOVE) entry.walkingUntil = now + 180;
        place(entry, spot, seat === null ? spot.heading : plan.seating.heading(seat), seat);
        entry.body?.animate(seat !== null ? 'sit' : now < entry.walkingUntil ? 'walk' : 'idle', step);
        group.visible = !isOwn || !camera.isFirstPerson();
      }
      for (const [connectionId, entry] of entries)
        if (!session.avatars.has(connectionId)) remove(connectionId, entry);
    },
    pick(ray) {
      let nearest: PickedAvatar | null = null;
      for (const [connectionId, { userId, group }] of entries) {
        if (connectionId === session.self?.connectionId || !group.visible) continue;
        foot.copy(group.position);
        head.copy(foot).setY(foot.y + HEAD);
        if (ray.distanceSqToSegment(foot, head, onRay) > PICK_RADIUS ** 2) continue;
        const distance = onRay.distanceTo(ray.origin);
        if (!nearest || distance < nearest.distance) nearest = { userId, distance };
      }
      return nearest;
    },
    showChat: () => undefined,
    setCameraFeeds: () => undefined,
    setMirrored: () => undefined,
    dispose() {
      for (const [connectionId, entry] of entries) remove(connectionId, entry);
    },
  };
}
