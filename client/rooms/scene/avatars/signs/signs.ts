import { CanvasTexture, Group, type Sprite, SRGBColorSpace, type Texture, Vector3 } from 'three';
import { renderNameTag } from '#characters/tags/nameTag.ts';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { createCache } from '#scene/cacheByKey.ts';
import type { ActiveReaction } from '../../../session/loungeSession.ts';
import type { AvatarUserInfo } from '../../loungeScene.ts';
import type { CameraTile } from './cameraTiles.ts';
import { type Badge, paintBadge, paintDecorating, paintEmoji, paintSpeech } from './pictures.ts';
import { createSign, removeSign } from './sign.ts';

/** Heights above the head in metres: the name, the badges, and the signs above each of them. */
const NAME = 0.3;
const BADGES = 0.6;
const ABOVE_NAME = 0.47;
const ABOVE_BADGES = 0.73;
const PILL = 0.18;
const BADGE = 0.2;
const BADGE_PLACES: readonly (readonly [Badge, number])[] = [
  ['mute', -0.26],
  ['deafen', 0],
  ['share', 0.26],
];

const SPEECH_MS = 5_000;
const FADES_MS = 1_000;
/** Metres per pixel of a message's texture. A message with two lines is half a metre high. */
const SPEECH_PIXEL = 0.5 / 164;
/**
 * Maximum height of a message in metres. Longer texts get smaller letters, or people on the floor
 * couldn't see the first lines.
 */
const TALLEST_SPEECH = 1.2;
const REACTION = 1.1;
const POP_MS = 150;
/** How quickly signs follow a head. The value is low, so that signs don't nod with the head. */
const TRAILING = 9;

export function createSignPictures() {
  const badges = createCache<Badge | 'decorating', Texture>();
  return {
    badge: (badge: Badge) => badges.get(badge, () => paintBadge(badge)),
    decorating: () => badges.get('decorating', paintDecorating),
    dispose: badges.dispose,
  };
}
export type SignPictures = ReturnType<typeof createSignPictures>;

type SignsMoment = {
  readonly now: number;
  readonly step: number;
  readonly place: Vector3;
  readonly headTop: Vector3;
  readonly user: AvatarUserInfo;
  readonly isDecorating: boolean;
  readonly reaction: ActiveReaction | undefined;
  readonly tile: CameraTile | undefined;
  readonly isHidden: boolean;
};

/**
 * Creates everything that floats above a person: their name, badges, camera, messages and reactions, one above the other.
 */
export function createSigns(pictures: SignPictures, name: string) {
  const group = new Group();
  const badges = BADGE_PLACES.map(([badge, x]) => {
    const sign = createSign(pictures.badge(badge), BADGE, BADGE);
    sign.position.set(x, BADGES, 0);
    return { badge, sign };
  });
  const decorating = createSign(pictures.decorating(), 0.72, 0.18);
  group.add(...badges.map(({ sign }) => sign), decorating);
  let tag: Sprite | null = null;
  let speech: { readonly sign: Sprite; readonly until: number } | null = null;
  let reaction: { readonly sign: Sprite; readonly since: number; readonly until: number } | null = null;
  let lastReaction = 0;
  /** The smoothed offset from the person's position to the top of their head, without nodding. */
  const over = new Vector3();
  let isPlaced = false;

  function setAppearance(appearance: CharacterAppearance | null): void {
    if (tag) removeSign(tag);
    const { canvas, aspect, pillShare } = renderNameTag(name, appearance);
    const map = new CanvasTexture(canvas);
    map.colorSpace = SRGBColorSpace;
    const height = PILL / pillShare;
    tag = createSign(map, height * aspect, height);
    // Centres the tag on the pill with the name, because a title may hang below the pill.
    tag.center.set(0.5, 1 - pillShare / 2);
    tag.position.y = NAME;
    group.add(tag);
  }
  setAppearance(null);

  const isOn = (badge: Badge, user: AvatarUserInfo) =>
    badge === 'mute' ? user.muted : badge === 'deafen' ? user.deafened : user.sharingScreen;

  /** Shows the badges that apply. Returns the height above them, or above the name if there are none. */
  function showBadges(user: AvatarUserInfo): number {
    let hasBadge = false;
    for (const { badge, sign } of badges) {
      sign.visible = isOn(badge, user);
      hasBadge ||= sign.visible;
    }
    return hasBadge ? ABOVE_BADGES : ABOVE_NAME;
  }

  function updateReaction(shown: ActiveReaction | undefined, now: number, top: number): void {
    if (shown && shown.id !== lastReaction && shown.expiresAt > now) {
      if (reaction) removeSign(reaction.sign);
      lastReaction = shown.id;
      reaction = {
        sign: createSign(paintEmoji(shown.emoji), REACTION, REACTION),
        since: now,
        until: shown.expiresAt,
      };
      group.add(reaction.sign);
    }
    if (!reaction) return;
    if (now >= reaction.until) {
      removeSign(reaction.sign);
      reaction = null;
      return;
    }
    const age = now - reaction.since;
    const pop = age < POP_MS ? Math.sin((age / POP_MS) * Math.PI) * 0.28 : 0;
    reaction.sign.scale.setScalar(REACTION * (1 + pop));
    reaction.sign.position.y = top + 0.22;
  }

  function updateSpeech(now: number, top: number): void {
    if (!speech) return;
    const left = speech.until - now;
    if (left <= 0) {
      removeSign(speech.sign);
      speech = null;
      return;
    }
    speech.sign.material.opacity = Math.min(1, left / FADES_MS);
    speech.sign.position.y = top + 0.12 + speech.sign.scale.y / 2;
  }

  return {
    group,
    setAppearance,
    say(text: string, now: number): void {
      if (speech) removeSign(speech.sign);
      const { map, width, height } = paintSpeech(text);
      const pixel = Math.min(SPEECH_PIXEL, TALLEST_SPEECH / height);
      speech = {
        sign: createSign(map, width * pixel, height * pixel),
        until: now + SPEECH_MS,
      };
      group.add(speech.sign);
    },
    update(moment: SignsMoment): void {
      const { now, step, place, headTop, user, isDecorating, tile, isHidden } = moment;
      group.visible = !isHidden;
      over.lerp(group.position.subVectors(headTop, place), isPlaced ? Math.min(1, step * TRAILING) : 1);
      group.position.addVectors(place, over);
      isPlaced = true;
      // From here on, each sign is placed above the previous one.
      let top = showBadges(user);
      if (tile) {
        const { sign } = tile;
        if (sign.parent !== group) group.add(sign);
        sign.position.set(0, top + sign.scale.y / 2, 0);
        top += sign.scale.y + 0.05;
      }
      decorating.visible = isDecorating;
      if (isDecorating) {
        decorating.position.y = top + 0.12 + Math.sin(now / 380) * 0.035;
        top += 0.26;
      }
      updateReaction(moment.reaction, now, top);
      updateSpeech(now, top);
    },
    dispose(): void {
      // Keeps the textures of the badges, because everyone's signs share them. The person's camera may
      // still be shown elsewhere.
      for (const { sign } of badges) removeSign(sign, false);
      removeSign(decorating, false);
      for (const sign of [tag, speech?.sign, reaction?.sign]) if (sign) removeSign(sign);
      group.clear();
      group.removeFromParent();
    },
  };
}
