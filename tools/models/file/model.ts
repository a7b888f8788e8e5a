import type { Matrix4, Quaternion, Vector3 } from 'three';
import type { Paint } from '../shapes/pieces.ts';

/** A bone or another node, its place and turn counted from its parent. Parents come before their children. */
export type ModelNode = {
  readonly name: string;
  readonly parent: number | null;
  readonly position?: Vector3;
  readonly turn?: Quaternion;
};
/** Corners of one colour. Each follows up to four joints, numbered as in the skin; in a model without a skin, none. */
export type ModelSurface = {
  readonly paint: Paint;
  readonly positions: readonly number[];
  readonly normals: readonly number[];
  readonly joints: readonly number[];
  readonly weights: readonly number[];
  readonly index: readonly number[];
  /** How far each corner moves when the eyes close. */
  readonly closing?: readonly number[];
  /** How much of the paint's light each corner keeps. */
  readonly shades?: readonly number[];
};
export type ModelMesh = {
  readonly name: string;
  readonly parent: number;
  readonly surfaces: readonly ModelSurface[];
};
export type ModelClip = {
  readonly name: string;
  readonly times: readonly number[];
  readonly tracks: readonly {
    readonly node: number;
    readonly moves: 'rotation' | 'translation';
    readonly values: readonly number[];
  }[];
};
export type Model = {
  readonly nodes: readonly ModelNode[];
  /** The nodes that are bones, with where they stand at rest. */
  readonly skin: readonly { readonly node: number; readonly rest: Matrix4 }[];
  readonly meshes: readonly ModelMesh[];
  readonly clips?: readonly ModelClip[];
  readonly extensions?: Readonly<Record<string, unknown>>;
  /** Normals at full size: for meshes that are cut and reshaped after loading. */
  readonly exact?: boolean;
};
