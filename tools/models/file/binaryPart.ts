const FLOAT = 5126;
const BYTE = 5120;
const UNSIGNED_BYTE = 5121;
const UNSIGNED_SHORT = 5123;
const UNSIGNED_INT = 5125;
const VERTICES = { target: 34962 };
const INDICES = { target: 34963 };
const SIZES = { SCALAR: 1, VEC3: 3, VEC4: 4, MAT4: 16 } as const;
type Shape = keyof typeof SIZES;

export const padded = (length: number) => Math.ceil(length / 4) * 4;

/**
 * The binary part of a glTF file, and the lists that describe its contents. Functions that add data return
 * its index in `accessors`.
 */
export function createBinaryPart() {
  const chunks: Buffer[] = [];
  const bufferViews: object[] = [];
  const accessors: object[] = [];
  let byteLength = 0;

  function store(data: ArrayBufferView, more: object): number {
    const bytes = Buffer.from(data.buffer, data.byteOffset, data.byteLength);
    bufferViews.push({ buffer: 0, byteOffset: byteLength, byteLength: bytes.length, ...more });
    chunks.push(bytes, Buffer.alloc(padded(bytes.length) - bytes.length));
    byteLength += padded(bytes.length);
    return bufferViews.length - 1;
  }
  function add(accessor: object): number {
    accessors.push(accessor);
    return accessors.length - 1;
  }

  function floats(values: readonly number[], type: Shape, view: object = {}): number {
    const size = SIZES[type];
    const edge = (pick: (a: number, b: number) => number) =>
      Array.from({ length: size }, (_, k) =>
        Math.fround(values.reduce((best, v, i) => (i % size === k ? pick(best, v) : best), values[k] ?? 0)),
      );
    return add({
      bufferView: store(new Float32Array(values), view),
      componentType: FLOAT,
      count: values.length / size,
      type,
      min: edge(Math.min),
      max: edge(Math.max),
    });
  }
  /** Adds four bytes for each vertex. If `normalized` is set, 255 stands for 1. */
  const bytes = (values: readonly number[], more: object = {}) =>
    add({
      bufferView: store(new Uint8Array(values), VERTICES),
      componentType: UNSIGNED_BYTE,
      count: values.length / 4,
      type: 'VEC4',
      ...more,
    });

  return {
    bufferViews,
    accessors,
    whole: () => Buffer.concat(chunks),
    floats,
    places: (values: readonly number[]) => floats(values, 'VEC3', VERTICES),
    joints: (values: readonly number[]) => bytes(values),
    shares: (values: readonly number[]) => bytes(values, { normalized: true }),
    /** Adds normals with one byte for each of their three numbers. A fourth byte keeps the vertices aligned. */
    smallNormals(values: readonly number[]): number {
      const data = new Int8Array((values.length / 3) * 4);
      values.forEach((v, i) => {
        data[Math.floor(i / 3) * 4 + (i % 3)] = Math.round(v * 127);
      });
      return add({
        bufferView: store(data, { ...VERTICES, byteStride: 4 }),
        componentType: BYTE,
        normalized: true,
        count: values.length / 3,
        type: 'VEC3',
      });
    },
    /** Adds the vertex numbers of triangles. They take two bytes each if the mesh has few enough vertices. */
    index(values: readonly number[], corners: number): number {
      const isLong = corners > 65535;
      return add({
        bufferView: store(isLong ? new Uint32Array(values) : new Uint16Array(values), INDICES),
        componentType: isLong ? UNSIGNED_INT : UNSIGNED_SHORT,
        count: values.length,
        type: 'SCALAR',
      });
    },
    matrices: (values: readonly number[]) =>
      add({
        bufferView: store(new Float32Array(values), {}),
        componentType: FLOAT,
        count: values.length / SIZES.MAT4,
        type: 'MAT4',
      }),
  };
}
export type BinaryPart = ReturnType<typeof createBinaryPart>;
