import type { Matrix4, Quaternion, Vector3 } from 'three';
import type { Paint } from '../shapes/pieces.ts';

/** A bone or another node, with its position and rotation relative to its parent. Parents come before their children. */
export type ModelNode = {
  readonly name: string;
  readonly parent: number | null;
  readonly position?: Vector3;
  readonly rotation?: Quaternion;
};
/**
 * The vertices of one colour. Each one follows up to four bones; `joints` contains the bones' indexes in `Model.skin`. In a
 * model without a skin, `joints` and `weights` are empty.
 */
export type ModelSurface = {
  readonly paint: Paint;
  readonly positions: readonly number[];
  readonly normals: readonly number[];
  readonly joints: readonly number[];
  readonly weights: readonly number[];
  readonly index: readonly number[];
  /** How far each vertex moves when the eyes close. */
  readonly blinkOffsets?: readonly number[];
  /** Brightness of the paint at each vertex, from 0 to 1. */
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
    readonly property: 'rotation' | 'translation';
    readonly values: readonly number[];
  }[];
};
export type Model = {
  readonly nodes: readonly ModelNode[];
  /** The nodes that are bones, with their transforms in the rest pose. */
  readonly skin: readonly { readonly node: number; readonly rest: Matrix4 }[];
  readonly meshes: readonly ModelMesh[];
  readonly clips?: readonly ModelClip[];
  readonly extensions?: Readonly<Record<string, unknown>>;
  /** Stores normals at full precision, for meshes that are cut and reshaped after loading. */
  readonly exactNormals?: boolean;
};
