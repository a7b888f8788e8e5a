/*
 * Simulates the ribbons of a shot and draws them all with a single mesh. Only the head of a ribbon
 * has a velocity; the other points are dragged along behind it. On each advance the heads move
 * first, then pull lets the trails follow, and draw turns every trail into a strip of corners in
 * the shared position buffer. Streamers that have landed skip the first step but still settle and
 * get redrawn.
 */
import { BufferAttribute, BufferGeometry, DoubleSide, Mesh, Vector3 } from 'three';
import type { ShowcaseKit } from '../showcaseKit.ts';
import { createBounds, getConfettiColor, launch } from './flight.ts';

const COUNT = 14;
/** Number of points in a streamer, from head to end. */
const TRAIL = 16;
const POINT_DISTANCE = 0.04;
const HALF_WIDTH = 0.011;
const LOWEST = 0.012;

const UP = new Vector3(0, 1, 0);
const side = new Vector3();

/** Pulls the rest of a ribbon after its head, and lets it sink to the floor. */
function pull(trail: readonly Vector3[], step: number): void {
  // Runs from head to end, so each point follows a neighbour that has already moved in this frame.
  // Points closer than POINT_DISTANCE aren't pushed away: after firing they all coincide, and the
  // ribbon unrolls as its head flies off, up to 15 * 0.04 = 0.6 long.
  let before: Vector3 | null = null;
  for (const at of trail) {
    if (before) {
      at.y -= 0.8 * step;
      side.copy(at).sub(before);
      if (side.length() > POINT_DISTANCE) at.copy(before).add(side.setLength(POINT_DISTANCE));
    }
    // This also lifts the head, which the room bounds allow to drop to 0.
    at.y = Math.max(LOWEST, at.y);
    before = at;
  }
}

/** Creates the ribbons of one shot. */
export function createStreamers(showcase: ShowcaseKit) {
  const keepInside = createBounds(showcase);
  const streamers = Array.from({ length: COUNT }, () => ({
    velocity: new Vector3(),
    trail: Array.from({ length: TRAIL }, () => new Vector3()),
    phase: 0,
    isFlying: false,
  }));
  const corners = new BufferAttribute(new Float32Array(3 * 2 * TRAIL * COUNT), 3);
  const colors = new BufferAttribute(new Float32Array(3 * 2 * TRAIL * COUNT), 3);
  const index: number[] = [];
  // Corners come in pairs, one for each edge of the ribbon, so a streamer owns 2 * 16 = 32
  // consecutive corners and one colour. Every even corner starts a quad to the next pair, except
  // at the last point (corner 30 of the first streamer), where the quad would join two ribbons.
  for (let corner = 0; corner < corners.count; corner++) {
    const { r, g, b } = getConfettiColor(Math.floor(corner / (2 * TRAIL)));
    colors.setXYZ(corner, r, g, b);
    const isLast = Math.floor(corner / 2) % TRAIL === TRAIL - 1;
    if (corner % 2 === 0 && !isLast)
      index.push(corner, corner + 1, corner + 2, corner + 1, corner + 3, corner + 2);
  }
  const ribbons = new BufferGeometry()
    .setAttribute('position', corners)
    .setAttribute('color', colors)
    .setIndex(index);
  const mesh = new Mesh(showcase.track(ribbons), showcase.unlit({ vertexColors: true, side: DoubleSide }));
  // The corners change constantly, but three.js doesn't renew the bounding sphere by itself, so
  // culling could hide visible ribbons.
  mesh.frustumCulled = false;
  // Lets pointer rays pass through the ribbons.
  mesh.raycast = () => undefined;
  showcase.root.add(mesh);

  /** Draws a ribbon along its trail. It ripples more towards its end. */
  function draw({ trail, phase }: (typeof streamers)[number], first: number, seconds: number): void {
    let point = 0;
    for (const at of trail) {
      side.copy(at).sub(trail[Math.min(TRAIL - 1, point + 1)] ?? at);
      // The last point has no successor, and the points coincide right after firing. Without a
      // direction the cross product would be zero and the ribbon would lose its width there.
      if (side.length() < 0.0001) side.set(1, 0, 0);
      side.cross(UP).normalize().multiplyScalar(HALF_WIDTH);
      // Zero at the head and 15/16 at the end. Within 0.1 of the lowest height it fades out, so
      // ribbons on the floor lie still.
      const freedom = (point / TRAIL) * Math.min(1, 10 * (at.y - LOWEST));
      const ripple = 0.014 * freedom * Math.sin(9 * seconds + phase + 0.9 * point);
      const corner = first + 2 * point;
      corners.setXYZ(corner, at.x - side.x, at.y - side.y + ripple, at.z - side.z);
      corners.setXYZ(corner + 1, at.x + side.x, at.y + side.y + ripple, at.z + side.z);
      point++;
    }
  }

  return {
    mesh,
    fire(from: Vector3, aim: Vector3): void {
      for (const streamer of streamers) {
        launch(streamer.velocity, aim, 5 + 3 * Math.random(), [2.6, 1.4]);
        for (const point of streamer.trail) point.copy(from);
        streamer.phase = 6 * Math.random();
        streamer.isFlying = true;
      }
    },
    advance(step: number, seconds: number): void {
      let number = 0;
      for (const streamer of streamers) {
        const [head] = streamer.trail;
        if (streamer.isFlying && head) {
          streamer.velocity.multiplyScalar(Math.exp(-1.2 * step));
          streamer.velocity.y -= 2.6 * step;
          head.addScaledVector(streamer.velocity, step);
          keepInside(head);
          streamer.isFlying = head.y > LOWEST;
        }
        pull(streamer.trail, step);
        draw(streamer, 2 * TRAIL * number, seconds);
        number++;
      }
      // Without this flag the new corners wouldn't reach the GPU.
      corners.needsUpdate = true;
    },
  };
}
