import {
  BufferGeometry,
  Color,
  Float32BufferAttribute,
  type Group,
  InstancedMesh,
  LineBasicMaterial,
  LineSegments,
  Matrix4,
  MeshBasicMaterial,
  OctahedronGeometry,
} from 'three';
import type { Triple } from '#scene/pieces.ts';
import type { Halo } from '../halos.ts';
import type { RoomKit } from '../roomKit.ts';

type Wire = {
  readonly from: Triple;
  readonly to: Triple;
  /** How far the middle of a string hangs down, in metres. */
  readonly sag: number;
  /** Distance between two bulbs, in metres. */
  readonly spacing?: number;
};

const BULB_DROP = 0.07;

type Bulbs = {
  readonly name: string;
  /** Colours of the bulbs, used in turn. */
  readonly colors: readonly string[];
  readonly radius?: number;
};

/** Collects all wires, ropes and bulbs of a room, and draws them in two draw calls. */
export function createStringLights(kit: RoomKit, { name, colors, radius = 0.035 }: Bulbs) {
  const wires: number[] = [];
  const bulbs: Triple[] = [];

  function hang({ from, to, sag, spacing = 0.55 }: Wire): void {
    const length = Math.hypot(to[0] - from[0], to[2] - from[2]);
    const steps = Math.max(2, Math.round(length / spacing));
    const at = (step: number): Triple => {
      const t = step / steps;
      const [x, y, z] = [0, 1, 2].map(axis => (from[axis] ?? 0) * (1 - t) + (to[axis] ?? 0) * t);
      return [x ?? 0, (y ?? 0) - 4 * sag * t * (1 - t), z ?? 0];
    };
    for (let step = 0; step < steps; step++) {
      wires.push(...at(step), ...at(step + 1));
      const [x, y, z] = at(step);
      if (step > 0) bulbs.push([x, y - BULB_DROP, z]);
    }
  }
  return {
    hang,
    rope: (from: Triple, to: Triple): void => void wires.push(...from, ...to),
    /** Adds the wires, ropes and bulbs, and returns the halos of the bulbs. Call this after hanging everything. */
    show(parent: Group): Halo[] {
      const lines = kit.track(new BufferGeometry());
      lines.setAttribute('position', new Float32BufferAttribute(wires, 3));
      const all = new InstancedMesh(
        kit.track(new OctahedronGeometry(radius, 1)).scale(1, 1.3, 1),
        kit.track(new MeshBasicMaterial()),
        bulbs.length,
      );
      all.name = name;
      const getColor = (bulb: number) => colors[bulb % colors.length] ?? '#ffffff';
      for (const [at, bulb] of bulbs.entries()) {
        all.setMatrixAt(at, new Matrix4().makeTranslation(...bulb));
        all.setColorAt(at, new Color(getColor(at)));
      }
      parent.add(
        new LineSegments(lines, kit.track(new LineBasicMaterial({ color: '#2a2018' }))),
        kit.track(all),
      );
      return bulbs.map((at, bulb) => ({ at, size: 20 * radius, color: getColor(bulb), strength: 0.25 }));
    },
  };
}
