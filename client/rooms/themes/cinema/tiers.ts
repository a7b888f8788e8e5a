import {
  BufferGeometry,
  CatmullRomCurve3,
  Float32BufferAttribute,
  type Material,
  TubeGeometry,
  Vector3,
} from 'three';
import {
  CINEMA_ARC_CENTRE,
  CINEMA_FIRST_ARC,
  CINEMA_HALL,
  CINEMA_STEP_HEIGHT,
  CINEMA_STEPS,
  CINEMA_TIER_DEPTH,
} from '#rules/rooms/cinema.ts';
import type { Triple } from '#scene/pieces.ts';
import type { Halo } from '../kit/halos.ts';
import type { RoomKit } from '../kit/roomKit.ts';

type Spot = readonly [x: number, z: number];

const { halfWidth, halfDepth } = CINEMA_HALL;
const SEGMENTS = 40;
const BACK_ROWS = 10;
/** How far the carpet extends over the edge of a step, to hide the strip of light from the seats above. */
const OVERHANG = 0.035;

/** Returns the points of an arc from one side wall to the other. */
function arc(radius: number): Spot[] {
  const widest = Math.asin(Math.min(1, halfWidth / radius));
  return Array.from({ length: SEGMENTS + 1 }, (_, at) => {
    const angle = ((2 * at) / SEGMENTS - 1) * widest;
    return [CINEMA_ARC_CENTRE.x + Math.sin(angle) * radius, CINEMA_ARC_CENTRE.z + Math.cos(angle) * radius];
  });
}

/**
 * Creates a mesh surface from rows of points. All rows have the same number of points. The texture
 * coordinates are in metres.
 */
function weave(rows: readonly (readonly Triple[])[], uvOf: (at: Triple) => Spot): BufferGeometry {
  const sheet = new BufferGeometry();
  const corners = rows.flat();
  const columns = rows[0]?.length ?? 0;
  const index = rows.slice(1).flatMap((_, row) =>
    Array.from({ length: columns - 1 }, (_, column) => {
      const [a, b] = [row * columns + column, (row + 1) * columns + column];
      return [a, b, a + 1, a + 1, b, b + 1];
    }).flat(),
  );
  sheet.setAttribute('position', new Float32BufferAttribute(corners.flat(), 3));
  sheet.setAttribute('uv', new Float32BufferAttribute(corners.flatMap(uvOf), 2));
  sheet.setIndex(index);
  sheet.computeVertexNormals();
  return sheet;
}

/**
 * Builds curved steps that rise towards the back, with a strip of light along each edge. Returns the halos of the lights.
 */
export function buildTiers(kit: RoomKit, carpet: Material): Halo[] {
  const riser = kit.material('#2a0a0d');
  const light = kit.material('#ffe9c8', false, true);
  const halos: Halo[] = [];
  for (let step = 0; step < CINEMA_STEPS; step++) {
    const radius = CINEMA_FIRST_ARC + CINEMA_TIER_DEPTH * step;
    const height = CINEMA_STEP_HEIGHT * (step + 1);
    const front = arc(radius - OVERHANG);
    const isTop = step === CINEMA_STEPS - 1;
    // The top level continues to the back wall.
    const back = isTop
      ? front.map(([x]): Spot => [(x / (front.at(-1)?.[0] ?? 1)) * halfWidth, halfDepth])
      : arc(radius + CINEMA_TIER_DEPTH);
    const wall = arc(radius);
    const rows = isTop ? BACK_ROWS : 4;
    const tread = Array.from({ length: rows + 1 }, (_, row) =>
      front.map(([x, z], at): Triple => {
        const [farX, farZ] = back[at] ?? [x, z];
        return [x + ((farX - x) * row) / rows, height, z + ((farZ - z) * row) / rows];
      }),
    );
    const face = [0, 1].map(up =>
      wall.map(([x, z]): Triple => [x, height + (up - 1) * CINEMA_STEP_HEIGHT, z]),
    );
    const treadMesh = kit.mesh(kit.track(weave(tread, ([x, , z]) => [x, -z])), carpet, [0, 0, 0]);
    const faceMesh = kit.mesh(kit.track(weave(face, ([x, y]) => [x, y])), riser, [0, 0, 0]);
    treadMesh.castShadow = faceMesh.castShadow = false;

    const nose = arc(radius - 0.016).map(([x, z]) => new Vector3(x, height - 0.02, z));
    kit.mesh(kit.track(new TubeGeometry(new CatmullRomCurve3(nose), 80, 0.012, 4)), light, [0, 0, 0]);
    for (const [x, z] of front.filter((_, at) => at % 3 === 1))
      halos.push({ at: [x, height - 0.12, z - 0.05], size: 1.1, color: '#ff8a3c', strength: 0.16 });
  }
  return halos;
}
