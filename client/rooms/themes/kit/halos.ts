/*
 * Draws soft glows as squares that face the camera, with one shared quad and per-instance data.
 * Place and size go into the attribute `spot`, colour times strength into `tone`, and the shaders
 * do the rest. `dimHalos` later recognises such meshes by their `tone` attribute and scales those
 * numbers in place.
 */
import {
  Color,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Mesh,
  type Object3D,
  PlaneGeometry,
  ShaderMaterial,
} from 'three';
import { ADDED_LIGHT } from '#scene/addedLight.ts';
import type { Triple } from '#scene/pieces.ts';
import type { RoomKit } from './roomKit.ts';

export type Halo = {
  readonly at: Triple;
  /** Diameter in metres. */
  readonly size: number;
  readonly color: string;
  readonly strength?: number;
};

/**
 * The corners are offset after the move into camera space, which keeps the quad facing the viewer.
 * A halo of size 1 is invisible up to 0.5 m from the camera and has its full colour from 1.2 m.
 */
const VERTEX = `attribute vec4 spot;
attribute vec3 tone;
varying vec2 at;
varying vec3 shine;
void main() {
  at = position.xy * 2.0;
  vec4 center = modelViewMatrix * vec4(spot.xyz, 1.0);
  // A halo fades out when the camera is right next to the lamp.
  shine = tone * smoothstep(0.5, 1.2, length(center.xyz) / min(spot.w, 2.4));
  // Slightly in front of its lamp.
  center.xyz -= normalize(center.xyz) * (0.15 + spot.w * 0.3);
  center.xy += position.xy * spot.w;
  gl_Position = projectionMatrix * center;
}`;
/**
 * Opacity reaches zero at distance 1 from the middle, so the corners of the quad stay invisible.
 * Halfway out it is 0.25 * 0.675, about 0.17.
 */
const FRAGMENT = `varying vec2 at;
varying vec3 shine;
void main() {
  float near = clamp(1.0 - length(at), 0.0, 1.0);
  gl_FragColor = vec4(shine, near * near * (0.35 + 0.65 * near));
}`;

/** Adds the glow around lamps. All halos are drawn in one draw call. */
export function addHalos(kit: RoomKit, parent: Object3D, halos: readonly Halo[]): void {
  const quads = new InstancedBufferGeometry();
  const plane = new PlaneGeometry(1, 1);
  quads.setIndex(plane.getIndex());
  quads.setAttribute('position', plane.getAttribute('position'));
  quads.instanceCount = halos.length;
  const spots = new Float32Array(halos.flatMap(({ at, size }) => [...at, size]));
  const tones = new Float32Array(
    halos.flatMap(({ color, strength = 1 }) => new Color(color).multiplyScalar(strength).toArray()),
  );
  quads.setAttribute('spot', new InstancedBufferAttribute(spots, 4));
  quads.setAttribute('tone', new InstancedBufferAttribute(tones, 3));
  const material = new ShaderMaterial({
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    ...ADDED_LIGHT,
  });
  const mesh = new Mesh(quads, material);
  // The geometry's bounds cover just the unit quad at the origin, not the instances, so culling
  // would hide halos that are in view.
  mesh.frustumCulled = false;
  mesh.renderOrder = 5;
  mesh.raycast = () => undefined;
  kit.track(quads);
  kit.track(material);
  parent.add(mesh);
}

/** Multiplies the brightness of all halos in a group by a factor. */
export function dimHalos(group: Object3D, factor: number): void {
  // Factors add up over calls: 0.5 twice leaves a quarter of the brightness.
  group.traverse(part => {
    if (!(part instanceof Mesh) || !part.geometry.hasAttribute('tone')) return;
    const tones = part.geometry.getAttribute('tone');
    for (let at = 0; at < tones.array.length; at++) tones.array[at] = (tones.array[at] ?? 0) * factor;
  });
}
