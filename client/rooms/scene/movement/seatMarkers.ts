/*
 * Draws the dots that mark free seats and finds the dot under a pointer. All dots are points of
 * one geometry, which is rebuilt when the plan gets another seating; otherwise `update` changes
 * their colours. It also refreshes the set of taken seats that `pick` relies on, so `update` has
 * to run before picking.
 */
import {
  BufferAttribute,
  BufferGeometry,
  Color,
  Points,
  PointsMaterial,
  type Ray,
  type Scene,
  Vector3,
} from 'three';
import { fillDisc } from '#scene/painting.ts';
import { paintTexture } from '#scene/paintTexture.ts';
import type { LoungeSession } from '../../session/loungeSession.ts';
import type { RoomCamera } from '../camera/roomCamera.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import type { Seating } from '../surroundings/seating.ts';
import type { OwnAvatar } from './ownAvatar.ts';
import { isSeatInReach } from './seatChoice.ts';

/** Size of a dot in pixels, however far away the seat is. */
const SIZE = 44;
/**
 * `setStyle` tells styles apart by opacity alone, so the values here must differ from each other
 * and from 0, which means hidden.
 */
const AT_REST = { color: new Color('#ffffff'), opacity: 0.5 };
const IN_REACH = { color: new Color('#ffe1a6'), opacity: 0.95 };

type SeatMarkersOptions = {
  readonly scene: Scene;
  readonly plan: RoomPlan;
  readonly session: Pick<LoungeSession, 'avatars'>;
  readonly own: OwnAvatar;
  readonly camera: RoomCamera;
};

const paintRing = () =>
  paintTexture(64, 64, paint => {
    paint.fillStyle = 'rgba(255, 255, 255, 0.12)';
    fillDisc(paint, [32, 32], 8.5);
    paint.strokeStyle = '#ffffff';
    paint.lineWidth = 1.5;
    // Strokes the outline of the disc that was just filled, because it is still the current path.
    paint.stroke();
  });

/** Shows a dot above every free seat, brighter for seats within reach. All dots are drawn in one call. */
export function createSeatMarkers({ scene, plan, session, own, camera }: SeatMarkersOptions) {
  const map = paintRing();
  // The dots keep their pixel size at any distance. They don't write depth, so their transparent
  // corners can't hide things drawn later, and neither fog nor tone mapping dims them.
  const material = new PointsMaterial({
    map,
    size: SIZE,
    sizeAttenuation: false,
    vertexColors: true,
    transparent: true,
    depthWrite: false,
    toneMapped: false,
    fog: false,
  });
  const points = new Points(new BufferGeometry(), material);
  // Culling goes by the centres of the points and ignores their size in pixels, so dots at the
  // edge of the view could vanish too early.
  points.frustumCulled = false;
  scene.add(points);
  const taken = new Set<number>();
  const middle = new Vector3();
  let marked: Seating | null = null;
  let shown = 0;

  function mark(seating: Seating): void {
    marked = seating;
    const places = seating.seats.flatMap(([x, z], seat) => [x, seating.markerHeight(seat), z]);
    // three.js doesn't free the buffers of a replaced geometry by itself.
    points.geometry.dispose();
    points.geometry = new BufferGeometry()
      .setAttribute('position', new BufferAttribute(new Float32Array(places), 3))
      .setAttribute('color', new BufferAttribute(new Float32Array(seating.seats.length * 4), 4));
  }
  function setStyle(seat: number, style: typeof AT_REST | null): void {
    const colors = points.geometry.getAttribute('color');
    const opacity = style?.opacity ?? 0;
    // Skips the upload to the graphics card if nothing changed. The tolerance is needed because
    // 0.95 isn't stored exactly as a 32-bit float.
    if (Math.abs(colors.getW(seat) - opacity) < 0.01) return;
    const { r, g, b } = (style ?? AT_REST).color;
    colors.setXYZW(seat, r, g, b, opacity);
    colors.needsUpdate = true;
  }

  return {
    /** The number of dots on screen. */
    get shown() {
      return shown;
    },
    update(): void {
      const { seating } = plan;
      // Compares by identity, so a seating that is modified in place wouldn't be noticed here.
      if (seating !== marked) mark(seating);
      points.visible = !camera.isScreenFocused;
      taken.clear();
      // Includes the user's own seat, unlike the `taken` set of the own avatar.
      for (const { seat } of session.avatars.values()) if (seat !== null) taken.add(seat);
      const { place } = own;
      shown = 0;
      for (let seat = 0; seat < seating.seats.length; seat += 1) {
        const isFree = !taken.has(seat);
        if (isFree) shown += 1;
        // A seated user gets no bright dots, because they have to stand up before choosing another
        // seat.
        const isNear = place !== null && place.seat === null && isSeatInReach(seating, seat, place);
        setStyle(seat, isFree ? (isNear ? IN_REACH : AT_REST) : null);
      }
      if (!points.visible) shown = 0;
    },
    /** Hides the dots until the next frame, so that they don't appear in photos. */
    hide(): void {
      points.visible = false;
    },
    /** Returns the nearest marked seat on a ray. `pixel` is the size of a pixel at a distance of one metre. */
    pick(ray: Ray, pixel: number): { readonly seat: number; readonly distance: number } | null {
      // A dot counts as hit within half its size. If a pixel is 0.001 metres wide at a distance of
      // 1 metre, a dot 10 metres away has a radius of 22 × 0.001 × 10 = 0.22 metres.
      let nearest: { seat: number; distance: number } | null = null;
      if (!points.visible) return null;
      for (const [seat, [x, z]] of plan.seating.seats.entries()) {
        if (taken.has(seat)) continue;
        middle.set(x, plan.seating.markerHeight(seat), z);
        const distance = middle.distanceTo(ray.origin);
        if (ray.distanceToPoint(middle) > (SIZE / 2) * pixel * distance) continue;
        if (!nearest || distance < nearest.distance) nearest = { seat, distance };
      }
      return nearest;
    },
    dispose(): void {
      points.geometry.dispose();
      material.dispose();
      map.dispose();
    },
  };
}

export type SeatMarkers = ReturnType<typeof createSeatMarkers>;
