/*
 * Draws short-lived rings on the floor where people join. `add` puts a mesh into the scene and
 * into a list, and `update` grows and fades the listed meshes by their age, then removes those
 * that have run out. Both need times from the same clock, and `update` has to run every frame.
 */
import { Mesh, MeshBasicMaterial, RingGeometry, type Scene } from 'three';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import { ADDED_LIGHT } from '#scene/addedLight.ts';
import { ORDER } from './signs/sign.ts';

const RUNS_MS = 1_300;

type Pulse = { readonly mesh: Mesh<RingGeometry, MeshBasicMaterial>; readonly since: number };

/** Shows a ring that spreads over the floor where someone joins. */
export function createJoinPulses(scene: Scene, canvas: HTMLCanvasElement) {
  const pulses: Pulse[] = [];
  const updateCount = () => {
    canvas.dataset.joinPulses = String(pulses.length);
  };
  // Each pulse has its own geometry and material, and three.js frees their GPU memory only when
  // they are disposed.
  const remove = ({ mesh }: Pulse) => {
    mesh.removeFromParent();
    mesh.geometry.dispose();
    mesh.material.dispose();
  };
  return {
    update(now: number): void {
      if (pulses.length === 0) return;
      for (const { mesh, since } of pulses) {
        const share = Math.min(1, (now - since) / RUNS_MS);
        mesh.scale.setScalar(1 + 4.5 * share);
        // Halfway, after 650 ms, the ring has 3.25 times its size and an opacity of 0.8 * 0.25 =
        // 0.2.
        mesh.material.opacity = 0.8 * (1 - share) ** 2;
      }
      // Pulses last equally long and are added in order of time, so the oldest is first and the
      // loop can stop at one that is still running.
      while (pulses[0] && now - pulses[0].since >= RUNS_MS) {
        remove(pulses[0]);
        pulses.shift();
        updateCount();
      }
    },
    dispose: () => pulses.forEach(remove),
    add({ x, z }: FloorPoint, ground: number, now: number): void {
      const material = new MeshBasicMaterial({ color: '#8cf3c4', opacity: 0.8, ...ADDED_LIGHT });
      const mesh = new Mesh(new RingGeometry(0.35, 0.46, 40).rotateX(-Math.PI / 2), material);
      mesh.position.set(x, ground + 0.05, z);
      mesh.renderOrder = ORDER.pulse;
      scene.add(mesh);
      pulses.push({ mesh, since: now });
      updateCount();
    },
  };
}
