/*
 * Builds a potted tree whose size and number of leaves follow from a growth stage. The builder
 * gets the stage from the planting time, adds the pot and trunk, and lets crownParts place twigs
 * and leaves around the trunk. Randomness comes from a generator seeded with the stage, so the
 * shape can be reproduced.
 */
import { type BufferGeometry, CylinderGeometry, MathUtils, Quaternion, SphereGeometry, Vector3 } from 'three';
import type { Part } from '#rooms/themes/kit/parts.ts';
import { seededLcg } from '#rooms/themes/kit/seededLcg.ts';
import { figStage } from '#rules/den/furniture/figTree.ts';
import { shade } from '../../toolkit/colors.ts';
import type { PropBuilder } from '../../toolkit/propToolkit.ts';
import type { ShowcaseKit } from '../showcaseKit.ts';

const POT = '#b8673f';
const POT_TOP = 0.36;
const BARK = '#5d4026';
const TWIG = '#6b4a2a';
const UP = new Vector3(0, 1, 0);

/**
 * Cylinders stand upright around their centre, so this one is turned from UP to the twig's
 * direction and moved to its middle. The length has to be read before normalize changes span in
 * place. The thinner end points to the leaf.
 */
function twigShape(from: Vector3, to: Vector3): BufferGeometry {
  const span = to.clone().sub(from);
  const middle = from.clone().lerp(to, 0.5);
  return new CylinderGeometry(0.006, 0.008, span.length(), 5)
    .applyQuaternion(new Quaternion().setFromUnitVectors(UP, span.normalize()))
    .translate(...middle.toArray());
}

/** Creates a leaf that hangs outwards from the end of its twig. */
const leafShape = (size: number, angle: number, droop: number): BufferGeometry =>
  new SphereGeometry(1, 10, 6)
    .scale(0.075 * size, 0.018 * size, 0.12 * size)
    .translate(0, 0, 0.09 * size)
    .rotateX(droop)
    .rotateY(Math.PI / 2 - angle);

/** Leaves all around the upper trunk, reaching further out in the middle of the crown. */
function crownParts(stage: number, trunk: number, [light, dark]: readonly [string, string]): readonly Part[] {
  // The order of the random() calls is part of the tree's look: an extra call would change all
  // leaves after it.
  const random = seededLcg(13 + stage);
  const count = 6 + 5 * stage;
  return Array.from({ length: count }, (_, leaf): readonly Part[] => {
    const share = (leaf + 1) / count;
    // Steps of 2.4 radians, about 137.5 degrees, keep successive leaves from lining up above each
    // other.
    const angle = 2.4 * leaf + random();
    // At stage 0 the heights run from just above 0.48 up to the top of the trunk, 0.36 + 0.3 =
    // 0.66.
    const height = MathUtils.lerp(0.48 + 0.06 * stage, POT_TOP + trunk, share);
    // The sine peaks at a share of 0.4. At stage 0 that gives a reach of 0.06 * 1.35 = 0.081,
    // against about 0.03 for the topmost leaf.
    const reach = (0.06 + 0.022 * stage) * (0.35 + Math.sin(Math.PI * (0.2 + 0.75 * share)));
    const from = new Vector3(0, height - 0.03, 0);
    const to = new Vector3(reach * Math.cos(angle), height + 0.05 * random(), reach * Math.sin(angle));
    // The youngest leaves still point up.
    const droop = share > 0.85 ? -0.7 : 0.15 + 0.4 * random();
    return [
      ['shape', twigShape(from, to), [0, 0, 0], TWIG],
      ['shape', leafShape(1 + 0.05 * stage, angle, droop), [to.x, to.y, to.z], leaf % 3 === 0 ? dark : light],
    ];
  }).flat();
}

/** A fig tree that grows a little every week. Trees of the same age look the same. */
export function figTree({ add }: ShowcaseKit): PropBuilder {
  return (group, { planted }, color) => {
    const stage = figStage(planted);
    const trunk = 0.3 + 0.17 * stage;
    add(group, [
      ['cylinder', [0.2, 0.15, POT_TOP], [0, POT_TOP / 2, 0], POT],
      ['cylinder', [0.215, 0.21, 0.05], [0, 0.345, 0], shade(POT, 1.15)],
      ['cylinder', [0.185, 0.185, 0.01], [0, 0.37, 0], '#3a2618', { soft: true }],
      ['cylinder', [0.01, 0.022 + 0.003 * stage, trunk], [0, POT_TOP + trunk / 2, 0], BARK],
      ...crownParts(stage, trunk, [color, shade(color, 0.75)]),
    ]);
  };
}
