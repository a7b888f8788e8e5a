import { Color, type Matrix4, type Quaternion, type Vector3 } from 'three';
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

const FLOAT = 5126;
const BYTE = 5120;
const UNSIGNED_BYTE = 5121;
const UNSIGNED_SHORT = 5123;
const UNSIGNED_INT = 5125;
const VERTICES = 34962;
const INDICES = 34963;
const SIZES = { SCALAR: 1, VEC3: 3, VEC4: 4, MAT4: 16 } as const;
type Typed = Float32Array | Int8Array | Uint8Array | Uint16Array | Uint32Array;

const padded = (length: number) => Math.ceil(length / 4) * 4;
const linear = (color: string) => new Color(color).toArray().map(v => Math.round(v * 1e4) / 1e4);

/** A binary glTF file. */
export function toGlb(model: Model): Buffer {
  const chunks: Buffer[] = [];
  let length = 0;
  const bufferViews: object[] = [];
  const accessors: object[] = [];

  const store = (data: Typed, more: object) => {
    const bytes = Buffer.from(data.buffer, data.byteOffset, data.byteLength);
    bufferViews.push({ buffer: 0, byteOffset: length, byteLength: bytes.length, ...more });
    chunks.push(bytes, Buffer.alloc(padded(bytes.length) - bytes.length));
    length += padded(bytes.length);
    return bufferViews.length - 1;
  };
  const accessor = (
    data: Typed,
    componentType: number,
    type: keyof typeof SIZES,
    more: object = {},
    view: object = {},
  ) => {
    accessors.push({
      bufferView: store(data, view),
      componentType,
      count: data.length / SIZES[type],
      type,
      ...more,
    });
    return accessors.length - 1;
  };
  const floats = (values: readonly number[], type: keyof typeof SIZES, view: object = {}) => {
    const size = SIZES[type];
    const edge = (pick: (a: number, b: number) => number) =>
      Array.from({ length: size }, (_, k) =>
        Math.fround(values.reduce((best, v, i) => (i % size === k ? pick(best, v) : best), values[k] ?? 0)),
      );
    return accessor(
      new Float32Array(values),
      FLOAT,
      type,
      { min: edge(Math.min), max: edge(Math.max) },
      view,
    );
  };
  /** Numbers from -1 to 1 in a byte each, three to a corner, with a fourth byte that keeps corners aligned. */
  const smallNormals = (values: readonly number[]) => {
    const data = new Int8Array((values.length / 3) * 4);
    values.forEach((v, i) => {
      data[Math.floor(i / 3) * 4 + (i % 3)] = Math.round(v * 127);
    });
    const view = store(data, { target: VERTICES, byteStride: 4 });
    accessors.push({
      bufferView: view,
      componentType: BYTE,
      normalized: true,
      count: values.length / 3,
      type: 'VEC3',
    });
    return accessors.length - 1;
  };

  const materials: object[] = [];
  const materialOf = new Map<string, number>();
  const material = ({ name, color, roughness, opacity = 1, glows }: Paint, isShaded: boolean) => {
    const key = JSON.stringify([name, color, isShaded]);
    const known = materialOf.get(key);
    if (known !== undefined) return known;
    materials.push({
      name,
      pbrMetallicRoughness: {
        baseColorFactor: [...linear(color), opacity],
        metallicFactor: 0,
        roughnessFactor: roughness,
      },
      ...(opacity < 1 && { alphaMode: 'BLEND' }),
      ...(glows && { emissiveFactor: linear(color).map(v => v * 0.6) }),
    });
    materialOf.set(key, materials.length - 1);
    return materials.length - 1;
  };

  const vertices = { target: VERTICES };
  const bytes = (values: readonly number[]) =>
    accessor(new Uint8Array(values), UNSIGNED_BYTE, 'VEC4', { normalized: true }, vertices);
  const primitive = (surface: ModelSurface) => {
    const corners = surface.positions.length / 3;
    const isLong = corners > 65535;
    const index = isLong ? new Uint32Array(surface.index) : new Uint16Array(surface.index);
    return {
      material: material(surface.paint, !!surface.shades),
      indices: accessor(index, isLong ? UNSIGNED_INT : UNSIGNED_SHORT, 'SCALAR', {}, { target: INDICES }),
      attributes: {
        POSITION: floats(surface.positions, 'VEC3', vertices),
        NORMAL: model.exact ? floats(surface.normals, 'VEC3', vertices) : smallNormals(surface.normals),
        ...(model.skin.length > 0 && {
          JOINTS_0: accessor(new Uint8Array(surface.joints), UNSIGNED_BYTE, 'VEC4', {}, vertices),
          WEIGHTS_0: bytes(wholeBytes(surface.weights)),
        }),
        ...(surface.shades && {
          COLOR_0: bytes(
            surface.shades.flatMap(shade => [shade, shade, shade, 1].map(v => Math.round(v * 255))),
          ),
        }),
      },
      ...(surface.closing && { targets: [{ POSITION: floats(surface.closing, 'VEC3', vertices) }] }),
    };
  };
  const meshes = model.meshes.map(({ name, surfaces }) => ({
    name: `${name}_Shape`,
    primitives: surfaces.map(primitive),
  }));

  const nodes = [
    ...model.nodes.map(({ name, position, turn }, i) => {
      const children = [
        ...model.nodes.flatMap((node, k) => (node.parent === i ? [k] : [])),
        ...model.meshes.flatMap((mesh, k) => (mesh.parent === i ? [model.nodes.length + k] : [])),
      ];
      return {
        name,
        ...(position && { translation: position.toArray() }),
        ...(turn && { rotation: turn.toArray() }),
        ...(children.length && { children }),
      };
    }),
    ...model.meshes.map(({ name }, i) => ({ name, mesh: i, ...(model.skin.length > 0 && { skin: 0 }) })),
  ];
  const inverse = model.skin.flatMap(({ rest }) => rest.clone().invert().toArray());
  const skins = () => [
    {
      joints: model.skin.map(({ node }) => node),
      inverseBindMatrices: accessor(new Float32Array(inverse), FLOAT, 'MAT4'),
    },
  ];
  const animations = (model.clips ?? []).map(({ name, times, tracks }) => {
    const input = floats(times, 'SCALAR');
    return {
      name,
      samplers: tracks.map(({ moves, values }) => ({
        input,
        output: floats(values, moves === 'rotation' ? 'VEC4' : 'VEC3'),
      })),
      channels: tracks.map(({ node, moves }, i) => ({ sampler: i, target: { node, path: moves } })),
    };
  });
  const used = [...Object.keys(model.extensions ?? {}), ...(model.exact ? [] : ['KHR_mesh_quantization'])];
  const json = {
    asset: { version: '2.0' },
    scene: 0,
    scenes: [{ nodes: model.nodes.flatMap((node, i) => (node.parent === null ? [i] : [])) }],
    nodes,
    meshes,
    materials,
    ...(model.skin.length > 0 && { skins: skins() }),
    ...(animations.length && { animations }),
    accessors,
    bufferViews,
    buffers: [{ byteLength: length }],
    ...(used.length && { extensionsUsed: used }),
    ...(!model.exact && { extensionsRequired: ['KHR_mesh_quantization'] }),
    ...(model.extensions && { extensions: model.extensions }),
  };
  return container(Buffer.from(JSON.stringify(json)), Buffer.concat(chunks));
}

/** Weights as bytes that add up to exactly 255 for each corner. */
function wholeBytes(weights: readonly number[]): number[] {
  const bytes = weights.map(w => Math.round(w * 255));
  for (let i = 0; i < bytes.length; i += 4) {
    const rest = 255 - (bytes[i] ?? 0) - (bytes[i + 1] ?? 0) - (bytes[i + 2] ?? 0) - (bytes[i + 3] ?? 0);
    bytes[i] = (bytes[i] ?? 0) + rest;
  }
  return bytes;
}

function container(json: Buffer, binary: Buffer): Buffer {
  const text = Buffer.concat([json, Buffer.alloc(padded(json.length) - json.length, ' ')]);
  const head = (...numbers: number[]) => Buffer.from(new Uint32Array(numbers).buffer);
  return Buffer.concat([
    head(0x46546c67, 2, 12 + 8 + text.length + 8 + binary.length),
    head(text.length, 0x4e4f534a),
    text,
    head(binary.length, 0x004e4942),
    binary,
  ]);
}
