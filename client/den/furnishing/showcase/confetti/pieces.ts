/*
 * Simulates one batch of paper or foil confetti and shows it as an instanced mesh. Each piece
 * holds its own placement, velocity and spin, and the same placements, in the same order, are
 * handed to the mesh. A shot begins with fire, which throws every piece again from one point;
 * advance then has to run per frame to move the pieces still in the air, resize them all and
 * update the instances.
 */
import { type InstancedMesh, type Material, PlaneGeometry, Quaternion, Vector3 } from 'three';
import { place, type ShowcaseKit, updateInstances } from '../showcaseKit.ts';
import { createBounds, getConfettiColor, launch, SHOT_SECONDS } from './flight.ts';

export const PAPER = { count: 120, size: [0.05, 0.03], drag: 1.5, gravity: 3.6, firstColor: 0 } as const;
export const FOIL = { count: 60, size: [0.04, 0.04], drag: 1, gravity: 5, firstColor: 3 } as const;
type Kind = typeof PAPER | typeof FOIL;

/**
 * Tips a plane that faces +Z so that it faces straight up.
 */
const LYING = new Quaternion().setFromAxisAngle(new Vector3(1, 0, 0), -Math.PI / 2);
const FACING = new Vector3(0, 0, 1);
const turned = new Quaternion();

/** Creates small pieces that tumble to the floor and stay there. */
export function createPieces(
  showcase: ShowcaseKit,
  { count, size, drag, gravity, firstColor }: Kind,
  material: Material,
) {
  const keepInside = createBounds(showcase);
  // Lying pieces rest at five slightly different heights, 0.015 to 0.0166, so that overlapping
  // ones don't share a plane and flicker.
  const pieces = Array.from({ length: count }, (_, at) => ({
    at: place([0, 0, 0]),
    floor: 0.015 + 0.0004 * (at % 5),
    velocity: new Vector3(),
    axis: new Vector3(),
    spin: 0,
    angle: 0,
    isFlying: false,
  }));
  const places = pieces.map(({ at }) => at);
  function fly(piece: (typeof pieces)[number], number: number, step: number, seconds: number): void {
    const { at, axis, velocity, floor } = piece;
    // The exponential makes the slowdown independent of the frame rate. Together with gravity it
    // limits the fall: paper approaches 3.6 / 1.5 = 2.4 units per second, foil 5.
    velocity.multiplyScalar(Math.exp(-drag * step));
    velocity.y -= gravity * step;
    at.position.addScaledVector(velocity, step);
    at.position.x += 0.24 * step * Math.sin(8 * seconds + number);
    at.position.z += 0.24 * step * Math.cos(7 * seconds + number);
    keepInside(at.position);
    piece.angle += piece.spin * step;
    at.quaternion.setFromAxisAngle(axis, piece.angle);
    if (at.position.y > floor) return;
    piece.isFlying = false;
    at.position.y = floor;
    // The spin about the piece's own normal is applied first and the tipping second, so the piece
    // lies flat but keeps a random heading.
    at.quaternion.copy(LYING).multiply(turned.setFromAxisAngle(FACING, piece.angle));
  }
  const shapes: InstancedMesh = showcase.many(showcase.root, places, {
    shape: new PlaneGeometry(...size),
    material,
    colors: pieces.map((_, at) => getConfettiColor(at + firstColor)),
  });

  return {
    shapes,
    fire(from: Vector3, aim: Vector3): void {
      for (const piece of pieces) {
        piece.at.position.copy(from);
        launch(piece.velocity, aim, 4.8 + 3.6 * Math.random(), [3.2, 1.2]);
        piece.axis.randomDirection();
        piece.spin = 4 + 10 * Math.random();
        piece.angle = 6 * Math.random();
        piece.isFlying = true;
      }
    },
    advance(step: number, seconds: number): void {
      // Full size until 9.5 seconds after the shot, then shrinking: 0.5 at 9.75 and 0 at 10.
      // Landed pieces shrink too, which is why the scale is set outside the flying check.
      const size = Math.min(1, 2 * (SHOT_SECONDS - seconds));
      let number = 0;
      for (const piece of pieces) {
        if (piece.isFlying) fly(piece, number, step, seconds);
        number++;
        piece.at.scale.setScalar(size);
        piece.at.updateMatrixWorld();
      }
      updateInstances(shapes, places);
    },
  };
}
