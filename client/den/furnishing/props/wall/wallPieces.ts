/*
 * Builds the pieces that hang on a wall, each as thin layers stacked along z towards the viewer.
 * Posters and wall art show the owner's picture if there is one and a painted default otherwise.
 * Labels and neon signs are always painted, under keys that contain the values they are drawn
 * with. A mirror adds two versions of its glass and registers them in tools.mirrors, where the
 * choice between them is made later.
 */
import { PlaneGeometry } from 'three';
import { Reflector } from 'three/addons/objects/Reflector.js';
import type { DenItem, ImageCrop } from '#contract/places/denLayout.ts';
import { FACING_FRONT, type Part } from '#rooms/themes/kit/parts.ts';
import {
  DEFAULT_LABEL_COLOR,
  DEFAULT_LABEL_TEXT,
  MAX_LABEL_LENGTH,
} from '#rules/den/furniture/itemFields.ts';
import { DEFAULT_FRAME_CROP, DEFAULT_PHOTO_CROP } from '#rules/den/pictures.ts';
import { cutText } from '#rules/text/cutText.ts';
import { BEHIND_PICTURES } from '../../../drawCroppedImage.ts';
import { shade } from '../../toolkit/colors.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';
import { paintLabel, paintNeon, paintPoster, paintWallArt } from './wallPaintings.ts';

const HANDS = '#2a2018';
const HOURS = Array.from({ length: 12 }, (_, hour) => hour);

/**
 * What upload needs to know about a piece: its canvas size in pixels, the crop for items without
 * one, and the message for a failed load.
 */
type Frame = { readonly size: readonly [number, number]; readonly crop: ImageCrop; readonly failure: string };

export const wallPieces: PropFamily = tools => {
  const { add, addHalos, glow, painted, surface, track, unlit } = tools;

  /** Creates a texture with the picture that the owner uploaded. */
  function upload({ imageCrop }: DenItem, imageUrl: string, { size, crop, failure }: Frame) {
    // The canvas gets a plain background at once and is returned without waiting for the picture,
    // so the piece can be built straight away.
    const texture = tools.canvasTexture(size, context => {
      context.fillStyle = BEHIND_PICTURES;
      context.fillRect(0, 0, ...size);
    });
    tools.showPicture(texture, { imageUrl, crop: imageCrop ?? crop, failure });
    return texture;
  }

  return {
    poster(group, item, color) {
      // The canvas has the proportions of the 0.62 by 0.92 plane below, so pictures are not
      // stretched.
      const frame: Frame = {
        size: [620, 920],
        crop: DEFAULT_PHOTO_CROP,
        failure: 'A poster image could not load.',
      };
      const map = item.imageUrl
        ? upload(item, item.imageUrl, frame)
        : painted(`poster ${color}`, [256, 380], context => paintPoster(context, color, tools.random));
      // The frame's front is at 0.015. The picture lies 2 mm before it, because surfaces at the
      // same depth would flicker.
      add(group, [
        ['box', [0.7, 1, 0.03], [0, 1.7, 0], HANDS, { corner: 0.01 }],
        ['plane', [0.62, 0.92], [0, 1.7, 0.017], surface({ map, roughness: 0.7 }, 0)],
      ]);
    },
    wallArt(group, item, color) {
      const frame: Frame = {
        size: [1060, 760],
        crop: DEFAULT_FRAME_CROP,
        failure: 'A wall frame image could not load.',
      };
      // Frames with the same sum share a key and a palette: x 1, z 2 and x 2, z 1 both give "art
      // 3".
      const place = item.x + item.z;
      const map = item.imageUrl
        ? upload(item, item.imageUrl, frame)
        : painted(`art ${place}`, [512, 384], context => paintWallArt(context, place, tools.random));
      add(group, [
        ['box', [1.2, 0.9, 0.05], [0, 1.75, 0], color, { corner: 0.02 }],
        ['plane', [1.06, 0.76], [0, 1.75, 0.027], surface({ map, roughness: 0.8 }, 0)],
      ]);
    },
    wallLabel(group, { text, textColor }, color) {
      // Cut before the key is built, so that the key matches the words that are painted.
      const words = cutText(text ?? DEFAULT_LABEL_TEXT, MAX_LABEL_LENGTH);
      const ink = textColor ?? DEFAULT_LABEL_COLOR;
      const map = painted(`label ${words} ${ink} ${color}`, [512, 128], context =>
        paintLabel(context, words, ink, color),
      );
      add(group, [
        ['box', [1.2, 0.28, 0.03], [0, 1.6, 0], color, { corner: 0.01 }],
        ['plane', [1.18, 0.26], [0, 1.6, 0.017], surface({ map, roughness: 0.45, metalness: 0.35 }, 0)],
      ]);
    },
    neonSign(group, _item, color) {
      const map = painted(`neon ${color}`, [512, 232], context => paintNeon(context, color));
      add(group, [
        ['box', [1.1, 0.5, 0.02], [0, 2.1, 0], '#14151a', { corner: 0.01 }],
        ['plane', [1.06, 0.48], [0, 2.1, 0.012], unlit({ map })],
      ]);
      addHalos(group, { at: [0, 2.1, 0.05], size: 2.2, color, strength: 0.25 });
      glow(group, { at: [0, 2.1, 0.4], color, intensity: 1.4, distance: 3 });
    },
    /** The scene decides which mirrors reflect, because each one renders the room again. */
    wallMirror(group, _item, color) {
      // The glass does not depend on the item's color, so one material under a fixed key serves
      // all mirrors.
      const silver = tools.cachedMaterial('silver', () =>
        surface(
          {
            color: '#a9c4cf',
            roughness: 0.08,
            metalness: 0.6,
            emissive: '#243840',
            envMap: tools.studio,
            envMapIntensity: 0.7,
          },
          0,
        ),
      );
      add(group, [
        ['box', [0.8, 1.3, 0.05], [0, 1.7, 0], color, { corner: 0.02 }],
        ['box', [0.74, 1.24, 0.02], [0, 1.7, 0.02], shade(color, 0.7), { corner: 0.008 }],
      ]);
      const [fallback] = add(group, [['box', [0.7, 1.2, 0.01], [0, 1.7, 0.028], silver]]);
      // The geometry is tracked separately because a Reflector's own dispose frees its render
      // target and material, but not its geometry.
      const reflector = track(
        new Reflector(track(new PlaneGeometry(0.7, 1.2)), {
          color: '#b4c6cd',
          textureWidth: 384,
          textureHeight: 640,
          clipBias: 0.003,
          multisample: 0,
        }),
      );
      // Half a millimetre in front of the fallback, whose front is at 0.033, so the reflector
      // covers it when shown.
      reflector.position.set(0, 1.7, 0.0335);
      // A mirror starts with only its fallback visible, so it costs no extra rendering until its
      // reflector is switched on.
      reflector.visible = false;
      group.add(reflector);
      if (!fallback) return;
      // Both carry the mark, since either one may be the glass on view.
      for (const glass of [fallback, reflector]) glass.userData.denMirror = true;
      tools.mirrors.push({ reflector, fallback });
    },
    clock(group, _item, color) {
      add(group, [
        ['cylinder', [0.3, 0.3, 0.05], [0, 2.3, 0], color, { turn: FACING_FRONT }],
        ['ring', [0.295, 0.016], [0, 2.3, 0.02], shade(color, 0.45)],
        ...HOURS.map((hour): Part => {
          // Hour 0 is at the top and the hours run clockwise: hour 3 gives a quarter turn, so x
          // 0.245 at the centre's height. The mark turns by the negative angle because positive
          // rotation about z is anticlockwise.
          const angle = (hour * Math.PI) / 6;
          const at = [0.245 * Math.sin(angle), 2.3 + 0.245 * Math.cos(angle), 0.026] as const;
          // Hours 0, 3, 6 and 9 get the longer marks.
          const length = hour % 3 ? 0.025 : 0.045;
          return ['box', [0.012, length, 0.004], at, HANDS, { turn: [0, 0, -angle] }];
        }),
        ['box', [0.03, 0.2, 0.01], [0, 2.38, 0.04], HANDS, { corner: 0.004 }],
        ['box', [0.14, 0.03, 0.01], [0.06, 2.3, 0.034], HANDS, { corner: 0.004 }],
        ['cylinder', [0.02, 0.02, 0.03], [0, 2.3, 0.036], HANDS, { turn: FACING_FRONT }],
      ]);
    },
    socialRadar(group, _item, color) {
      add(group, [
        ['box', [2.02, 1.08, 0.08], [0, 2.7, 0], color, { corner: 0.025 }],
        ['box', [1.94, 1, 0.02], [0, 2.7, 0.05], '#8ebeb1', { corner: 0.008 }],
      ]);
      tools.addDashboardScreen(group, [1.86, 0.93], [0, 2.7, 0.065]);
    },
  };
};
