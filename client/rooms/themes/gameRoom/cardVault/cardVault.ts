/*
 * Furnishes the card corner of the game room: shelves, a showcase, a table, a seat, a neon sign
 * and two posters. buildCardVault makes one collection for both shelves and calls the helpers,
 * which add their things straight to the kit. The card pictures come from drawCreatureCard,
 * painted on canvases. Only the halos are returned, for the caller to show.
 */
import { MeshBasicMaterial, PlaneGeometry } from 'three';
import { mirrorList, SIDES } from '#scene/pieces.ts';
import type { Halo } from '../../kit/halos.ts';
import { createPartBuilder, type Part } from '../../kit/parts.ts';
import type { RoomKit } from '../../kit/roomKit.ts';
import { addSheet } from '../../kit/sheets.ts';
import { TOY_COLORS } from '../furniture.ts';
import { setFittingFont } from '../gameZone/boardText.ts';
import { hangPoster } from '../posters.ts';
import { getSeatSpot, placeStool } from '../seats.ts';
import { drawCreatureCard } from './creatures.ts';
import { createCardSurface, createCollection, placeCardVaultShelf } from './shelves.ts';

const { PI } = Math;
const GOLD = '#e9c85a';
/**
 * Shared by the showcase, its collider and its halo, so that they move together.
 */
const PEDESTAL = { x: -11.1, z: -9.35, heading: PI / 4 };
/**
 * An index into CARD_CREATURES, used for the showcase and the first poster. Reordering that list
 * changes the card shown.
 */
const RAREST = 6;

function buildShowcase(kit: RoomKit): void {
  // 192 × 269 has nearly the same proportions as the 0.3 × 0.42 plane below and the 100 × 140
  // card, so the picture isn't stretched.
  const card = createCardSurface(
    kit,
    paint => drawCreatureCard(paint, RAREST, { x: 0, y: 0, width: 192, height: 269 }),
    [192, 269],
  );
  // Without depth writing, the glass can't hide the card and posts inside it, whichever is drawn
  // first.
  const glass = kit.surface(
    { color: '#bfe9ff', transparent: true, opacity: 0.16, roughness: 0.05, depthWrite: false },
    0,
  );
  const { x, z, heading } = PEDESTAL;
  // The gold frame and the card share this tilt. The card's centre is moved forwards and slightly
  // up, along the tilted direction, which puts it about 2 mm in front of the frame and prevents
  // flickering.
  const tilt = { turn: [-0.18, 0, 0] } as const;
  createPartBuilder(kit)(kit.group(x, z, heading), [
    ['box', [0.62, 0.9, 0.62], [0, 0.45, 0], '#3a2a4d', { corner: 0.02 }],
    ['box', [0.66, 0.05, 0.66], [0, 0.915, 0], GOLD, { corner: 0.015 }],
    ...mirrorList(side =>
      SIDES.map((end): Part => ['box', [0.025, 0.55, 0.025], [side * 0.29, 1.215, end * 0.29], GOLD]),
    ),
    ['box', [0.2, 0.05, 0.16], [0, 0.965, 0.02], '#5a3420', { corner: 0.015 }],
    ['box', [0.32, 0.44, 0.025], [0, 1.2, 0], GOLD, { corner: 0.01, ...tilt }],
    ['shape', new PlaneGeometry(0.3, 0.42), [0, 1.2025, 0.0145], card, tilt],
    ['box', [0.6, 0.55, 0.6], [0, 1.215, 0], glass, { shadow: false }],
  ]);
  kit.collider([0.62, 0.9, 0.62], [x, 0.45, z], heading);
}

function placeCardTable(kit: RoomKit): void {
  const [x, z] = [-9.3, -7.1];
  // The tabletop ends at 0.5 + 0.025 = 0.525, and the cards are 0.006 thick, so at 0.528 they lie
  // exactly on it. They sit side by side in a zigzag, each with a small random turn.
  createPartBuilder(kit)(kit.group(x, z, 0), [
    ['cylinder', [0.42, 0.4, 0.05], [0, 0.5, 0], '#e8b88a'],
    ['cylinder', [0.05, 0.07, 0.46], [0, 0.25, 0], '#8a5a36'],
    ['cylinder', [0.22, 0.25, 0.03], [0, 0.02, 0], '#8a5a36'],
    ...(['#e8524a', '#f4efe6', '#3d7bd6', '#f2c14e'] as const).map(
      (color, card): Part => [
        'box',
        [0.1, 0.006, 0.14],
        [-0.15 + 0.1 * card, 0.528, -0.05 + 0.08 * (card % 2)],
        color,
        { turn: [0, (kit.random() - 0.5) * 1.2, 0] },
      ],
    ),
    ['cylinder', [0.045, 0.038, 0.09], [0.24, 0.57, 0.14], TOY_COLORS[3]],
  ]);
  kit.collider([0.9, 0.55, 0.9], [x, 0.27, z]);
  kit.contactShadow(x, z, 1.2, 1.2);
}

function hangSign(kit: RoomKit): void {
  // The quarter turn makes the sign's front, its local +z, face +x into the room.
  const sign = kit.group(-11.95, -7.5, PI / 2, 3.6);
  kit.box([2.4, 0.8, 0.04], [0, 0, 0], '#241a33', 0.018, sign);
  const map = kit.canvasTexture(
    512,
    paint => {
      // The canvas is 512 × 144 pixels, so after this the text is laid out in 256 × 72 units, and
      // x 128 is the middle.
      paint.scale(2, 2);
      setFittingFont(paint, 'CARD VAULT', { most: 30, least: 16, width: 226, weight: 700 });
      paint.textAlign = 'center';
      paint.textBaseline = 'middle';
      paint.fillStyle = '#ffe6f7';
      paint.shadowColor = '#ff4fa8';
      paint.shadowBlur = 28;
      // The second coat strengthens the soft glow, which is faint after one.
      for (let coat = 0; coat < 2; coat++) paint.fillText('CARD VAULT', 128, 38);
    },
    144,
  );
  const neon = kit.track(new MeshBasicMaterial({ map, transparent: true, toneMapped: false }));
  // The board's face is at 0.02, so the text floats 5 mm in front of it.
  addSheet(kit, { size: [2.2, 0.62], material: neon, at: [0, 0, 0.025], parent: sign });
}

export function buildCardVault(kit: RoomKit): Halo[] {
  const things = createCollection(kit);
  placeCardVaultShelf(kit, things, { x: -11.65, z: -7.5, heading: PI / 2 });
  placeCardVaultShelf(kit, things, { x: -9.3, z: -9.65, heading: 0 });
  buildShowcase(kit);

  // Two overlapping ellipsoids form one soft seat. The collider below covers only the area around
  // the higher one.
  kit.ellipsoid([-10.6, 0.3, -6.2], [0.6, 0.34, 0.55], '#c2578f', undefined, true);
  kit.ellipsoid([-10.85, 0.55, -6], [0.4, 0.38, 0.3], '#c2578f', undefined, true);
  kit.collider([0.5, 0.8, 0.4], [-10.85, 0.4, -6]);
  kit.contactShadow(-10.6, -6.2, 1.5, 1.4);
  placeStool(kit, getSeatSpot(26));
  placeCardTable(kit);
  hangSign(kit);
  for (const [x, creature] of [
    [-9.9, RAREST],
    [-8.7, 1],
  ] as const)
    hangPoster(kit, {
      at: [x, 3.4, -9.94],
      heading: 0,
      size: [0.8, 1.12],
      pixels: 256,
      draw(paint) {
        // The height comes from the canvas, as only the width of 256 pixels is set here. The card
        // is inset by 20 pixels on each side.
        const { width, height } = paint.canvas;
        paint.fillStyle = '#241a33';
        paint.fillRect(0, 0, width, height);
        drawCreatureCard(paint, creature, { x: 20, y: 20, width: width - 40, height: height - 40 });
      },
    });
  kit.light([-10, 2.9, -8.2], '#d9b8ff', 5, 6);
  return [
    { at: [-11.6, 3.6, -7.5], size: 4, color: '#ff4fa8', strength: 0.3 },
    { at: [PEDESTAL.x, 1.3, PEDESTAL.z], size: 1.6, color: '#ffcf7a', strength: 0.3 },
  ];
}
