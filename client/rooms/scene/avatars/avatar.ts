import { Group, Mesh, MeshBasicMaterial, RingGeometry, type Scene, Vector3 } from 'three';
import {
  type CharacterBody,
  type CharacterPose,
  getPetScale,
  type PetRestSpot,
  USUAL_HEIGHT,
} from '#characters/body/characterBody.ts';
import type { RoomAvatar } from '#contract/loungeHub.ts';
import type { AvatarPosition, LoungeSession } from '../../session/loungeSession.ts';
import type { AvatarUserInfo } from '../loungeScene.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import type { BodyQueue } from './bodies/bodyQueue.ts';
import { createPetTreat } from './pets/petTreat.ts';
import { createPlacement } from './placement.ts';
import type { CameraTiles } from './signs/cameraTiles.ts';
import { ORDER } from './signs/sign.ts';
import { createSigns, type SignPictures } from './signs/signs.ts';

type AvatarRoom = {
  readonly scene: Scene;
  readonly session: LoungeSession;
  readonly plan: RoomPlan;
  readonly bodies: BodyQueue;
  readonly tiles: CameraTiles;
  readonly pictures: SignPictures;
  userInfo(userId: string): AvatarUserInfo;
};

/** How to draw the avatars in this frame. The object is reused for all of them. */
export type AvatarView = {
  step: number;
  now: number;
  /** Hides the person, but not their pet. */
  isBodyHidden: boolean;
  /** Hides everything that floats above the person. */
  areSignsHidden: boolean;
  isBehindWall: boolean;
  /** The position of the user that the pet follows; null if it follows its owner. */
  petFollows: Vector3 | null;
};

/** Height of the ring above the floor, so that it is visible on rugs. */
const OVER_FLOOR = 0.025;
/** Scale of a seated speaker's ring, because the seat would hide a smaller one. */
const AROUND_SEAT = 1.7;

export function createAvatar(room: AvatarRoom, { connectionId, userId }: RoomAvatar) {
  const { scene, session, plan, bodies, tiles, pictures } = room;
  const group = new Group();
  const ring = new Mesh(
    new RingGeometry(0.4, 0.47, 20).rotateX(-Math.PI / 2),
    new MeshBasicMaterial({ color: '#58d4a0', transparent: true, depthWrite: false }),
  );
  ring.renderOrder = ORDER.ring;
  group.add(ring);
  const signs = createSigns(pictures, room.userInfo(userId).displayName);
  scene.add(group, signs.group);

  let body: CharacterBody | null = null;
  let requested: Pick<RoomAvatar, 'appearance' | 'usingTablet'> | null = null;
  let requestedKey = '';
  let hasLeft = false;
  let isBodyHidden = false;
  let petPlace: PetRestSpot | null = null;
  const placement = createPlacement({ session, plan, connectionId, group });
  const { state } = placement;
  // Starts with the pet's last trick, so that the pet doesn't repeat it in a new scene.
  const played = { emote: 0, trick: session.petTricks.get(connectionId)?.id ?? 0 };
  const treat = createPetTreat(scene);
  const headTop = new Vector3();

  /** Updates a person's appearance and tablet. A new object with the same values changes nothing. */
  function updateAppearance({ appearance, usingTablet }: RoomAvatar): void {
    if (requested?.appearance === appearance && requested.usingTablet === usingTablet) return;
    requested = { appearance, usingTablet };
    const key = JSON.stringify([appearance, usingTablet]);
    if (key === requestedKey) return;
    requestedKey = key;
    bodies.order({
      appearance,
      usingTablet,
      isWanted: () => !hasLeft && key === requestedKey,
      deliver(next) {
        body?.dispose();
        body = next;
        group.add(next.object);
        signs.setAppearance(appearance);
      },
    });
  }

  /** Puts the ring on the floor, around the person's feet or around their seat. */
  function placeRing(): void {
    const { seat } = state;
    const { x, y, z } = group.position;
    const floor = seat === null ? plan.seating.ground(x, z) : plan.seating.footing(seat);
    ring.position.y = floor - y + OVER_FLOOR;
    ring.scale.setScalar(seat === null ? 1 : AROUND_SEAT);
  }

  function pose(shown: CharacterBody, step: number): void {
    const { position, rotation } = shown.object;
    const { seat, isWalking, pace } = state;
    const isLying = seat !== null && plan.seating.lying(seat);
    rotation.x = isLying ? -Math.PI / 2 : 0;
    position.y = isLying ? shown.backDepth : 0;
    let now: CharacterPose = isWalking ? 'walk' : 'idle';
    if (seat !== null && !isLying) {
      now = 'sit';
      shown.setSeat(plan.seating.height(seat) - plan.seating.footing(seat));
    }
    shown.animate(now, step, pace);
  }

  function gesture(shown: CharacterBody, { now, petFollows }: AvatarView): void {
    const emote = session.emotes.get(connectionId);
    if (emote && emote.id !== played.emote && emote.expiresAt > now) {
      played.emote = emote.id;
      shown.emote(emote.emote);
    }
    const trick = session.petTricks.get(connectionId);
    if (trick && trick.id !== played.trick) {
      played.trick = trick.id;
      shown.petTrick?.(trick.kind);
    }
    shown.setPetFollow?.(petFollows);
    shown.setPetRest?.(state.seat === null ? null : petPlace);
  }

  return {
    userId,
    place: group.position,
    headTop,
    get hasBody() {
      return body !== null;
    },
    get seat() {
      return state.seat;
    },
    get heading() {
      return group.rotation.y;
    },
    get hasPet() {
      return body?.setPetRest !== undefined && (requested?.appearance?.pet ?? 0) > 0;
    },
    get petScale() {
      return getPetScale(USUAL_HEIGHT + (body?.labelOffset ?? 0));
    },
    get petPlace() {
      return petPlace;
    },
    /** Sets where the pet rests while its owner sits. */
    setPetPlace(spot: PetRestSpot | null): void {
      petPlace = spot;
    },
    say: signs.say,
    /**
     * `avatar` contains the server's data. `own` is the actual position of the user's own avatar,
     * and null for everyone else.
     */
    update(avatar: RoomAvatar, own: AvatarPosition | null, view: AvatarView): void {
      const { step, now, areSignsHidden, isBehindWall } = view;
      isBodyHidden = view.isBodyHidden;
      updateAppearance(avatar);
      placement.update(own ?? avatar, own !== null, view);
      if (body) {
        gesture(body, view);
        pose(body, step);
        body.getHeadTop(headTop);
        if (body.petTag) body.petTag.visible = !isBehindWall;
        body.setBodyHidden?.(isBodyHidden);
      } else headTop.copy(group.position).setY(group.position.y + USUAL_HEIGHT);
      group.visible = !isBodyHidden || body?.setBodyHidden !== undefined;
      treat.update(session.petFx.get(connectionId), body?.petTag, now);
      const user = room.userInfo(userId);
      ring.visible = user.speaking && !areSignsHidden;
      placeRing();
      signs.update({
        now,
        step,
        place: group.position,
        headTop,
        user,
        isDecorating: avatar.decorating,
        reaction: session.reactions.get(connectionId),
        tile: tiles.of(userId),
        isHidden: areSignsHidden,
      });
    },
    /**
     * Prepares the avatar for a mirror: its body is visible, and everything that floats around it is hidden. Returns a
     * function that restores it.
     */
    prepareForMirror(): () => void {
      const floating = [ring, signs.group, treat.sign, body?.petTag].flatMap(sign => sign ?? []);
      const before = floating.map(({ visible }) => visible);
      const wasVisible = group.visible;
      for (const sign of floating) sign.visible = false;
      group.visible = true;
      body?.setBodyHidden?.(false);
      return () => {
        for (const [at, sign] of floating.entries()) sign.visible = before[at] ?? true;
        body?.setBodyHidden?.(isBodyHidden);
        group.visible = wasVisible;
      };
    },
    dispose(): void {
      hasLeft = true;
      body?.dispose();
      treat.dispose();
      signs.dispose();
      ring.geometry.dispose();
      ring.material.dispose();
      group.removeFromParent();
    },
  };
}
export type Avatar = ReturnType<typeof createAvatar>;
