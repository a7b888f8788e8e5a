/*
 * Paints a card face and a label strip on canvases, then stands both in a glass slab that leans
 * back on a small glass foot. The face texture is made separately for each card, because it is
 * handed to `showPicture` when the owner has chosen an image.
 */
import { MeshPhysicalMaterial } from 'three';
import { DEFAULT_PHOTO_CROP } from '#rules/den/pictures.ts';
import { type Context, centerText, fillShape, type Point, strokeLine, withStops } from '#scene/painting.ts';
import type { SmallThing } from './smallThing.ts';

const [WIDTH, HEIGHT] = [252, 352];
const DEFAULT_LABEL = 'MINT 10';

function paintCardArt(context: Context, color: string): void {
  context.fillStyle = color;
  context.fillRect(0, 0, WIDTH, HEIGHT);
  context.fillStyle = withStops(context.createLinearGradient(14, 14, 238, 338), [
    [0, '#1b2350'],
    [0.5, '#3a2c74'],
    [1, '#14324f'],
  ]);
  context.fillRect(14, 14, 224, 324);
  context.strokeStyle = 'rgba(255,255,255,.18)';
  context.lineWidth = 2;
  // The lines run at 45 degrees from the bottom edge to the top. Starting at -HEIGHT covers the
  // upper left corner too, as the first line ends exactly at (0, 0).
  for (let x = -HEIGHT; x <= WIDTH; x += 18)
    strokeLine(context, [
      [x, HEIGHT],
      [x + HEIGHT, 0],
    ]);
  context.fillStyle = '#ffd56b';
  const star = Array.from({ length: 10 }, (_, point): Point => {
    // Even points lie at radius 54 and odd ones at 22, a tenth of a turn apart. Canvas y grows
    // downwards, so the cosine is subtracted: point 0 is (126, 122), the top.
    const [radius, angle] = [point % 2 ? 22 : 54, (point * Math.PI) / 5];
    return [126 + radius * Math.sin(angle), 176 - radius * Math.cos(angle)];
  });
  fillShape(context, star);
}

function paintLabel(context: Context, label: string, color: string): void {
  context.fillStyle = '#f7f7f4';
  context.fillRect(0, 0, 228, 64);
  context.strokeStyle = color;
  context.lineWidth = 8;
  context.strokeRect(4, 4, 220, 56);
  centerText(context, 'bold 22px sans-serif');
  context.fillStyle = '#1b1b1b';
  context.fillText(label, 114, 33, 200);
}

/** A trading card in a clear case. Its owner can choose the picture. */
export function gradedCard({ tools, frame, color, slot }: SmallThing): void {
  const { add, glassMaterial: glass, painted, showPicture, surface } = tools;
  const { imageUrl, imageCrop } = slot;
  // An empty label also falls back to the default, which `??` would not do.
  const label = slot.label || DEFAULT_LABEL;
  const strip = painted(`card ${label} ${color}`, [228, 64], context => paintLabel(context, label, color));
  const face = tools.canvasTexture([WIDTH, HEIGHT], context => paintCardArt(context, color));
  if (imageUrl)
    showPicture(face, {
      imageUrl,
      crop: imageCrop ?? DEFAULT_PHOTO_CROP,
      failure: 'A card picture could not load.',
    });
  const shiny = tools.track(
    new MeshPhysicalMaterial({
      map: face,
      roughness: 0.32,
      clearcoat: 0.7,
      iridescence: 0.35,
      iridescenceIOR: 1.4,
      envMap: tools.studio,
      envMapIntensity: 0.55,
    }),
  );
  add(frame, [['box', [0.1, 0.012, 0.06], [0, 0.006, 0.015], glass]]);
  // The front of the glass is at z 0.007. The pale backing sits just inside it at 0.0066, the
  // picture at 0.0072 and the label at 0.0075, and these small steps keep the planes from
  // flickering through each other.
  add(tools.addGroup(frame, [0, 0.118, -0.005], [-0.1, 0, 0]), [
    ['box', [0.13, 0.2, 0.014], [0, 0, 0], glass],
    ['plane', [0.114, 0.032], [0, 0.078, 0.0075], surface({ map: strip, roughness: 0.6 }, 0)],
    ['plane', [0.108, 0.148], [0, -0.018, 0.0066], '#e9e9e6'],
    ['plane', [0.1, 0.14], [0, -0.018, 0.0072], shiny],
  ]);
}
