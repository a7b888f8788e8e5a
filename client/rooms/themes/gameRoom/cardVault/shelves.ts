/*
 * Builds the display shelves of the card vault and fills them with randomly chosen goods. The
 * shared materials and the card plane are made once by createCollection, and its result is passed
 * to each shelf that is placed. A shelf first gets its fixed frame, then asks drawItem for one
 * thing after another and sets them side by side until the board is full. The choices come from
 * the random sequence of the kit, so the order in which shelves are placed decides what stands on
 * them.
 */
import { type Group, type Material, PlaneGeometry } from 'three';
import { mirrorList, SIDES } from '#scene/pieces.ts';
import { createPartBuilder, FACING_FRONT, type Part } from '../../kit/parts.ts';
import type { RoomKit } from '../../kit/roomKit.ts';
import { TOY_COLORS } from '../furniture.ts';
import { CARD_CREATURES, drawGradedSlab } from './creatures.ts';

/**
 * The width is the space taken along the board. The parts are placed around x = 0, with y = 0 at
 * the surface of the board.
 */
type Item = { readonly width: number; readonly parts: readonly Part[] };

const FRAME = '#5a3420';
const DECKS = ['#3d7bd6', '#e8524a', '#2f9282', '#8c7fd6'] as const;
/**
 * Centre heights of the boards, lowest first. The index matters, because shelf 0 gets a different
 * mix of things.
 */
const SHELVES = [0.62, 1.12, 1.62, 2.12];
/**
 * A negative turn around x tips the top towards -z, which is the back of the shelf.
 */
const LEANING = [-0.1, 0, 0] as const;

/** Creates a printed card whose colours stay bright in a dark corner. */
export function createCardSurface(
  kit: RoomKit,
  draw: (paint: CanvasRenderingContext2D) => void,
  size: readonly [number, number],
): Material {
  const map = kit.canvasTexture(size[0], draw, size[1]);
  map.anisotropy = 4;
  // The picture is also the emissive map, so each spot glows in its own colour. White emission
  // without a map would wash the card out.
  return kit.surface(
    { map, emissiveMap: map, emissive: '#ffffff', emissiveIntensity: 0.28, roughness: 0.35, metalness: 0.1 },
    0,
  );
}

/** Creates the things on the shelves. All cases share one geometry, and all cards of a creature share one texture. */
export function createCollection(kit: RoomKit) {
  const picture = kit.track(new PlaneGeometry(0.096, 0.144));
  const slabs = CARD_CREATURES.map((_, creature) =>
    createCardSurface(kit, paint => drawGradedSlab(paint, creature), [128, 192]),
  );
  return {
    // The picture lies 0.0075 in front of the slab's centre, measured along the tilted normal.
    // That raises it by 0.0075 * sin(0.1), about 0.0007, hence y = 0.0807. Grey is the fallback
    // for a number without a creature.
    slab: (creature: number): Item => ({
      width: 0.115,
      parts: [
        ['box', [0.1, 0.15, 0.012], [0, 0.08, 0], '#cfd8e0', { corner: 0.004, turn: LEANING }],
        ['shape', picture, [0, 0.0807, 0.0075], slabs[creature] ?? '#cfd8e0', { turn: LEANING }],
      ],
    }),
    ball: (): Item => ({
      width: 0.13,
      parts: [
        ['cylinder', [0.03, 0.04, 0.02], [0, 0.01, 0], '#2b2b38'],
        ['ellipsoid', [0.06, 0.06, 0.06], [0, 0.076, 0], '#e23b3b'],
        ['ellipsoid', [0.0605, 0.03, 0.0605], [0, 0.047, 0], '#f5f5f0'],
        ['cylinder', [0.0615, 0.0615, 0.01], [0, 0.076, 0], '#2b2b38'],
        ['cylinder', [0.014, 0.014, 0.01], [0, 0.076, 0.06], '#f5f5f0', { turn: FACING_FRONT }],
      ],
    }),
    booster: (color: string): Item => ({
      width: 0.09,
      parts: [
        ['box', [0.07, 0.115, 0.014], [0, 0.06, 0], color, { corner: 0.005, turn: LEANING }],
        ['box', [0.071, 0.016, 0.015], [0, 0.106, -0.005], '#f4efe6', { turn: LEANING }],
        ['cylinder', [0.02, 0.02, 0.004], [0, 0.058, 0.008], '#f5f5f0', { turn: [Math.PI / 2 - 0.1, 0, 0] }],
      ],
    }),
    deck: (color: string): Item => ({
      width: 0.06,
      parts: [['box', [0.045, 0.2, 0.16], [0, 0.1, 0], color, { corner: 0.006 }]],
    }),
  };
}
type Collection = ReturnType<typeof createCollection>;

/** Chooses the next thing on a shelf. Always uses two random numbers, so that every client shows the same collection. */
function drawItem(kit: RoomKit, things: Collection, isLowest: boolean): Item {
  const kind = kit.random();
  // Ranges from 0 to 7. With five toy colours, 5 to 7 wrap around to the first three, which
  // therefore come up twice as often.
  const which = Math.floor(8 * kit.random());
  const booster = () => things.booster(TOY_COLORS[which % TOY_COLORS.length] ?? TOY_COLORS[0]);
  // The lowest board gets 40% boosters, 35% balls and 25% decks, but no slabs.
  if (isLowest) {
    if (kind < 0.4) return booster();
    return kind < 0.75 ? things.ball() : things.deck(DECKS[which % DECKS.length] ?? DECKS[0]);
  }
  // Higher boards get 12% boosters, 10% balls and 78% slabs.
  if (kind < 0.12) return booster();
  return kind < 0.22 ? things.ball() : things.slab(which);
}

type ShelfSpot = { readonly x: number; readonly z: number; readonly heading: number };

export function placeCardVaultShelf(kit: RoomKit, things: Collection, { x, z, heading }: ShelfSpot): void {
  const add = createPartBuilder(kit);
  const unit: Group = kit.group(x, z, heading);
  add(unit, [
    ...SIDES.map(
      (side): Part => ['box', [0.06, 2.65, 0.42], [side * 1.17, 1.325, 0], FRAME, { corner: 0.015 }],
    ),
    ['box', [2.3, 2.6, 0.03], [0, 1.32, -0.19], '#2b2038'],
    ['box', [2.34, 0.06, 0.4], [0, 0.03, 0], FRAME],
    ['box', [2.3, 0.52, 0.38], [0, 0.32, 0], '#5f3226', { corner: 0.01 }],
    ...mirrorList((side): Part[] => [
      ['box', [1.1, 0.44, 0.03], [side * 0.57, 0.32, 0.195], '#6e3a2c', { corner: 0.012 }],
      ['ellipsoid', [0.022, 0.022, 0.022], [side * 0.1, 0.36, 0.22], '#e9c85a'],
    ]),
    ['box', [2.48, 0.07, 0.5], [0, 2.685, 0], FRAME, { corner: 0.02 }],
    ...SHELVES.flatMap((y): Part[] => [
      ['box', [2.3, 0.04, 0.42], [0, y, 0], '#7a4430'],
      ['box', [2.26, 0.015, 0.02], [0, y + 0.47, 0.2], '#ffcf9a', { glow: true }],
    ]),
    ['cylinder', [0.045, 0.05, 0.03], [0.98, 2.155, 0.1], FRAME],
    ['cylinder', [0.05, 0.012, 0.09], [0.98, 2.215, 0.1], '#f2c14e'],
    ['ring', [0.05, 0.007], [0.98, 2.225, 0.1], '#f2c14e'],
  ]);
  // Only the left edge is tested, and the cursor moves on by the width plus a gap of 0.02. A slab
  // at -1.06 is centred at -1.0025, and the next thing starts at -0.925. Wider things mean fewer
  // draws, so changing a width changes everything drawn later.
  for (const [shelf, y] of SHELVES.entries())
    for (let at = -1.06; at < 1.06; ) {
      const { width, parts } = drawItem(kit, things, shelf === 0);
      const item = kit.group(0, 0, 0);
      // Boards are 0.04 thick, so y + 0.02 is their upper surface.
      item.position.set(at + width / 2, y + 0.02, 0.06);
      // Adding the item to the unit takes it out of its former parent, so its position now counts
      // from the shelf and turns with it.
      unit.add(item);
      add(item, parts);
      at += width + 0.02;
    }
  kit.collider([2.4, 2.65, 0.45], [x, 1.325, z], heading);
  kit.contactShadow(x, z, 2.7, 0.9, heading);
}
