/*
 * Keeps the models of the movable pieces in step with the list that a board passes in. `show`
 * pairs the new pieces with those already standing and gives those that have to move a timed path,
 * and `draw` then moves the models frame by frame until all have arrived. `standing` also holds
 * taken pieces until they vanish. The shadows share one instanced mesh, which is refilled on each
 * draw.
 */
import {
  type Group,
  InstancedMesh,
  MathUtils,
  Matrix4,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
  Vector3,
} from 'three';
import { isReducedMotion } from '#core/settings/motion.ts';
import { withStops } from '#scene/painting.ts';
import { paintTexture } from '#scene/paintTexture.ts';
import type { Triple } from '#scene/pieces.ts';
import { type KnownPiece, matchPieces } from './matchPieces.ts';
import type { MeshCache } from './meshCache.ts';
import { setPick } from './picking.ts';
import type { BoardPick } from './play.ts';

export type PlacedPiece = KnownPiece & {
  /**
   * Called only if the piece is new or its match had another kind. Otherwise the existing model is
   * kept.
   */
  make(cache: MeshCache): Object3D;
  /** The centre of the piece's underside. */
  readonly at: Triple;
  /** Squares on which the piece lands during a move with several steps. */
  readonly via?: readonly Triple[];
  readonly pick?: BoardPick;
  /** True for dice, which roll on the way. */
  readonly tumbles?: boolean;
  /** True while the player has selected the piece. */
  readonly isLifted?: boolean;
  /** Radius of the piece's shadow on the board. No shadow by default. */
  readonly foot?: number;
};

type Standing = PlacedPiece & {
  readonly model: Object3D;
  /**
   * Starts where the model was when the movement began and ends at its new place. A piece at rest
   * has a single position.
   */
  readonly path: readonly Vector3[];
  readonly isGone: boolean;
  readonly startedAt: number;
  readonly endsAt: number;
};

const LIFT = 0.035;
const LEG_MS = 300;
const LIFT_MS = 110;
/** Pieces hop if they move further than this. Shorter movements only lift a piece or close a gap. */
const HOP_FROM = 0.06;
const HOP = 0.07;
/**
 * Fixed size of the shadow mesh. Further pieces are still shown, but without a shadow.
 */
const MAX_PIECES = 48;

const eased = (share: number) => MathUtils.smoothstep(share, 0, 1);

function makeShadows(cache: MeshCache): InstancedMesh {
  const soft = cache.texture('soft', () =>
    paintTexture(64, 64, paint => {
      paint.fillStyle = withStops(paint.createRadialGradient(32, 32, 8, 32, 32, 32), [
        [0, 'rgba(38, 16, 14, 0.6)'],
        [0.62, 'rgba(38, 16, 14, 0.32)'],
        [1, 'rgba(38, 16, 14, 0)'],
      ]);
      paint.fillRect(0, 0, 64, 64);
    }),
  );
  const material = cache.ownMaterial(
    'shadow',
    () => new MeshBasicMaterial({ map: soft, transparent: true, depthWrite: false }),
  );
  // The plane reaches 1 from its middle, so its scale is the radius of the shadow.
  const plane = cache.geometry('shadow', () => new PlaneGeometry(2, 2).rotateX(-Math.PI / 2));
  const shadows = new InstancedMesh(plane, material, MAX_PIECES);
  shadows.renderOrder = 2;
  // The instances move on each draw, and bounds computed earlier could hide shadows that are in
  // view.
  shadows.frustumCulled = false;
  // Lets clicks pass through the shadows.
  shadows.raycast = () => undefined;
  return shadows;
}

/** Pieces glide to their new positions. Captured pieces disappear when the capturing piece lands. */
export function createPieceSet(group: Group, cache: MeshCache) {
  let standing: Standing[] = [];
  let frame = 0;
  const shadows = makeShadows(cache);
  group.add(shadows);
  const matrix = new Matrix4();

  /** `was` is the same piece before the move, if it was already on the board. */
  function addPiece(piece: PlacedPiece, was: Standing | undefined, isStill: boolean, now: number): Standing {
    const model = was?.kind === piece.kind ? was.model : piece.make(cache);
    if (was && was.model !== model) {
      // The new model takes over the position of the old one, so a piece that changes its look
      // continues without a jump.
      model.position.copy(was.model.position);
      was.model.removeFromParent();
    }
    group.add(model);
    if (piece.pick !== undefined) setPick(model, piece.pick);
    const [x, y, z] = piece.at;
    const home = new Vector3(x, y + (piece.isLifted ? LIFT : 0), z);
    // The piece is already at its target or on the way there. Its path and times are kept, because
    // a redraw would otherwise restart the movement, while fields such as `pick` are updated.
    if (was && was.model === model && was.path.at(-1)?.equals(home)) return { ...was, ...piece };
    // With equal start and end times, `placeAt` treats the piece as arrived.
    if (!was || isStill) return { ...piece, model, path: [home], isGone: false, startedAt: now, endsAt: now };
    const isMove = was.spot !== piece.spot;
    const stops = isMove ? (piece.via ?? []).map(stop => new Vector3(...stop)) : [];
    // Uses the current position of the model, so a piece that is interrupted halfway continues
    // from there.
    const path = [model.position.clone(), ...stops, home];
    // Each leg takes 300 ms, so a move with one stop on the way has three positions and takes 600
    // ms.
    const endsAt = now + (isMove ? LEG_MS * (path.length - 1) : LIFT_MS);
    return { ...piece, model, path, isGone: false, startedAt: now, endsAt };
  }

  function placeAt({ model, path, isGone, startedAt, endsAt, tumbles }: Standing, now: number): void {
    // The time of an animation frame can be slightly earlier than `startedAt`, so the share is
    // kept from going below 0.
    const share = endsAt > startedAt ? Math.min(1, Math.max(0, (now - startedAt) / (endsAt - startedAt))) : 1;
    const legs = Math.max(1, path.length - 1);
    // With two legs, a share of 0.75 gives 1.5: leg 1, half done. A share of 1 would give leg 2,
    // which doesn't exist, so it stays at the end of leg 1.
    const leg = Math.min(legs - 1, Math.floor(share * legs));
    const along = share * legs - leg;
    const from = path[leg];
    const to = path[leg + 1] ?? from;
    if (!from || !to) return;
    model.position.lerpVectors(from, to, eased(along));
    const isMove = Math.hypot(to.x - from.x, to.z - from.z) > HOP_FROM;
    // The factor 4 * along * (1 - along) is 0 at both ends and 1 in the middle, so a hop peaks at
    // `HOP`.
    if (isMove) model.position.y += HOP * 4 * along * (1 - along);
    // Both angles reach 0 on arrival, so the rolled number ends up on top.
    if (tumbles) model.rotation.set((1 - share) * 2 * Math.PI, (1 - share) * 2, 0);
    // A taken piece keeps its size for three quarters of the time and then shrinks. The scale
    // stays above 0, because a matrix with scale 0 can't be inverted.
    model.scale.setScalar(isGone ? Math.max(0.001, 1 - eased(Math.max(0, share * 4 - 3))) : 1);
  }

  function placeShadows(): void {
    let count = 0;
    for (const { model, at, foot } of standing) {
      if (!foot || count === MAX_PIECES) continue;
      const { x, y, z } = model.position;
      // The shadow widens with height: a piece lifted by 0.035 gets a radius 7% larger. It also
      // shrinks along with a taken piece.
      const size = foot * (1 + 2 * Math.max(0, y - at[1])) * model.scale.x;
      matrix.makeScale(size, 1, size).setPosition(x + 0.006, at[1] + 0.0016, z - 0.004);
      shadows.setMatrixAt(count, matrix);
      count += 1;
    }
    shadows.count = count;
    shadows.instanceMatrix.needsUpdate = true;
  }

  function draw(now: number): void {
    for (const piece of standing) {
      placeAt(piece, now);
      if (piece.isGone && now >= piece.endsAt) piece.model.removeFromParent();
    }
    standing = standing.filter(({ isGone, endsAt }) => !isGone || now < endsAt);
    placeShadows();
    frame = standing.some(({ endsAt }) => now < endsAt) ? requestAnimationFrame(draw) : 0;
  }

  return {
    show(pieces: readonly PlacedPiece[]): void {
      const now = performance.now();
      const isStill = isReducedMotion() || standing.length === 0;
      // Pieces that are already vanishing are left out, or a new piece could take over their
      // model.
      const before = matchPieces(
        standing.filter(({ isGone }) => !isGone),
        pieces,
      );
      const kept = new Set(before);
      const next = pieces.map((piece, index) => addPiece(piece, before[index], isStill, now));
      // Movements that were already running have an earlier start, so they don't delay the taken
      // pieces.
      const landings = next.flatMap(({ startedAt, endsAt }) => (startedAt === now ? endsAt : []));
      // Includes `now`, so that taken pieces disappear at once if nothing moves.
      const lastLanding = Math.max(now, ...landings);
      const taken = standing.flatMap((piece): Standing[] => {
        if (piece.isGone) return [piece];
        if (kept.has(piece)) return [];
        const path = [piece.model.position.clone()];
        return [{ ...piece, path, isGone: true, startedAt: now, endsAt: lastLanding }];
      });
      standing = [...next, ...taken];
      // Without this, the previous loop would go on beside the one that `draw` starts.
      cancelAnimationFrame(frame);
      draw(now);
    },
    dispose(): void {
      cancelAnimationFrame(frame);
      // Frees only the instance data. The plane and the material belong to the mesh cache.
      shadows.dispose();
    },
  };
}
