import { createSkeleton } from '../../body/skeleton.ts';
import { addHem } from '../../clothes/tops.ts';

/** The skeleton of the taller, slimmer people. */
export const tallBones = (more: Partial<Parameters<typeof createSkeleton>[0]> = {}) =>
  createSkeleton({
    hip: 0.74,
    hipX: 0.08,
    ankle: 0.07,
    shoulder: 1.1,
    shoulderX: 0.125,
    arm: [0.175, 0.165],
    neck: 1.17,
    head: 1.2,
    ...more,
  });
/** Rings of a torso, from the hem to the neck. */
export const tallTorso = (hem: number, top: number, w: number) =>
  addHem([
    [hem, w - 0.025, w * 0.7],
    [hem + 0.03, w, w * 0.8],
    [hem + 0.14, w * 0.99, w * 0.8],
    [top - 0.18, w * 0.88, w * 0.74],
    [top - 0.07, w * 0.7, w * 0.6],
    [top, w * 0.46, w * 0.44],
  ]);
