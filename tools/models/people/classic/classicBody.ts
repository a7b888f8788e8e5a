import type { Joints } from '../../body/character.ts';
import { createSkeleton } from '../../body/skeleton.ts';
import { addHem } from '../../clothes/tops.ts';
import { skull } from '../../head/skull.ts';
import { egg } from '../../shapes/eggs.ts';
import { both, paint } from '../../shapes/pieces.ts';
import type { Row } from '../../shapes/solids.ts';

/*
 * Six people whose heads, tops, trousers and shoes can be exchanged freely. These measurements make every part fit
 * every other one, in metres:
 * - The neck opens at y 1.235.
 * - Above y 0.8, hips stay inside 0.18 x 0.14.
 * - Trousers reach down to y 0.14, shoes up to 0.13.
 * - Below the knee, a leg is narrower than 0.08 or wider than 0.1. The shaft of a boot is in between, at 0.09.
 * The wearer chooses the first colour of each part.
 */
const shared = { shoulder: 1.165, shoulderX: 0.13, neck: 1.22, head: 1.245 };
export const masculineJoints = createSkeleton({ ...shared, hip: 0.87, hipX: 0.095, arm: [0.175, 0.16] });
export const feminineJoints: Joints = {
  ...createSkeleton({ ...shared, hip: 0.96, hipX: 0.085, arm: [0.17, 0.155] }),
  // Ponytails and buns belong to the head. The client moves them out from under hats.
  tiedHair: [0, shared.head, 0],
};

export const broadTorso = (hem: number, w: number) =>
  addHem([
    [hem, w - 0.03, 0.135],
    [hem + 0.035, w, 0.162],
    [hem + 0.16, w, 0.162],
    [1.05, 0.175, 0.145],
    [1.15, 0.14, 0.12],
    [1.23, 0.09, 0.085],
  ]);
export const narrowTorso = (hem: number, w: number) =>
  addHem([
    [hem, w - 0.03, 0.125],
    [hem + 0.03, w, 0.152],
    [hem + 0.12, w - 0.004, 0.15],
    [1.06, 0.164, 0.135],
    [1.15, 0.135, 0.115],
    [1.23, 0.088, 0.083],
  ]);
export const head = skull(1.515, 0.28);
export const gold = (name: string) => paint(name, '#f2c14e', { roughness: 0.35 });

/** Studs on the points of a collar. */
export const studs = (at: readonly Row[]) =>
  both(s => at.map(([x = 0, y = 0, z = 0]) => egg(gold('Studs'), [s * x, y, z], [0.012])));
export const earring = () => egg(gold('Studs'), [head.R * 1.08, head.y - 0.075, 0.03], [0.016]);
