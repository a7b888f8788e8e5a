/*
 * Builds a potted fig whose size, leaf count and random seed all follow from the growth stage.
 * `figTree` makes the pot, soil and trunk, then spreads leaves up the trunk, and `leafParts` joins
 * each one to it with a twig.
 */
import { CylinderGeometry, Quaternion, Vector3 } from 'three';
import { seededLcg } from '#rooms/themes/kit/seededLcg.ts';
import { figStage } from '#rules/den/furniture/figTree.ts';
import type { Part } from '../../toolkit/parts.ts';
import type { PropBuilder } from '../../toolkit/propToolkit.ts';
import type { ShowcaseKit } from '../showcaseKit.ts';

const BARK = '#5d4026';
const TWIG = '#6b4a2a';
const UP = new Vector3(0, 1, 0);

/** A twig from the trunk to its leaf, and the leaf. */
function leafParts(from: Vector3, to: Vector3, angle: number, color: string): readonly Part[] {
  const span = to.clone().sub(from);
  // The length has to be read before the next statement, because `normalize` shortens `span`
  // itself to 1.
  const twig = new CylinderGeometry(0.006, 0.008, span.length(), 5);
  twig.applyQuaternion(new Quaternion().setFromUnitVectors(UP, span.normalize()));
  const middle = from.clone().lerp(to, 0.5);
  return [
    ['shape', twig, [middle.x, middle.y, middle.z], TWIG],
    [
      'ellipsoid',
      [0.075, 0.035, 0.11],
      [to.x, to.y, to.z],
      color,
      { turn: [0.5 * Math.sin(angle), -angle, 0.4 * Math.cos(angle)] },
    ],
  ];
}

/** A fig tree that is a little larger every week. All trees of one age are alike. */
export function figTree({ add, shade }: ShowcaseKit): PropBuilder {
  return (group, { planted }, color) => {
    const stage = figStage(planted);
    // Seeding by stage gives equal trees at equal stages. Stage 2, for example, has a trunk of
    // 0.64 and 16 leaves.
    const random = seededLcg(13 + stage);
    const trunk = 0.3 + 0.17 * stage;
    const count = 6 + 5 * stage;
    add(group, [
      ['cylinder', [0.2, 0.15, 0.36], [0, 0.18, 0], '#b8673f'],
      ['cylinder', [0.215, 0.21, 0.05], [0, 0.345, 0], shade('#b8673f', 1.15)],
      ['cylinder', [0.185, 0.185, 0.01], [0, 0.37, 0], '#3a2618', { soft: true }],
      ['cylinder', [0.022 + 0.004 * stage, 0.03 + 0.005 * stage, trunk], [0, 0.36 + trunk / 2, 0], BARK],
      ...Array.from({ length: count }, (_, leaf) => {
        const share = leaf / count;
        // A step of 2.4 radians is close to the golden angle, so successive leaves spiral around
        // the trunk instead of lining up.
        const angle = 2.4 * leaf + random();
        const height = 0.5 + share * (trunk - 0.1) + 0.08 * random();
        // Reach stops growing with height at a share of 0.6, so the crown doesn't widen further
        // towards the top.
        const reach = 0.06 + 0.22 * Math.min(share, 0.6) + 0.012 * stage;
        return leafParts(
          new Vector3(0, height - 0.02, 0),
          new Vector3(reach * Math.cos(angle), height + 0.03, reach * Math.sin(angle)),
          angle,
          leaf % 3 === 0 ? shade(color, 0.8) : color,
        );
      }).flat(),
    ]);
  };
}
