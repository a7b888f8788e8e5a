const FLOAT = 5126;
const BYTE = 5120;
const UNSIGNED_BYTE = 5121;
const UNSIGNED_SHORT = 5123;
const UNSIGNED_INT = 5125;
const VERTICES = { target: 34962 };
const INDICES = { target: 34963 };
const SIZES = { SCALAR: 1, VEC3: 3, VEC4: 4, MAT4: 16 } as const;
type Shape = keyof typeof SIZES;

export const getPaddedLength = (length: number) => Math.ceil(length / 4) * 4;

/**
 * The binary chunk of a glTF file, with the buffer views and accessors that describe its contents. Functions that add data
 * return the index of its accessor.
 */
export function createBinaryPart() {
  const chunks: Buffer[] = [];
  const bufferViews: object[] = [];
  const accessors: object[] = [];
  let byteLength = 0;

  function store(data: ArrayBufferView, more: object): number {
    const bytes = Buffer.from(data.buffer, data.byteOffset, data.byteLength);
    bufferViews.push({ buffer: 0, byteOffset: byteLength, byteLength: bytes.length, ...more });
    chunks.push(bytes, Buffer.alloc(getPaddedLength(bytes.length) - bytes.length));
    byteLength += getPaddedLength(bytes.length);
    return bufferViews.length - 1;
  }
  function addAccessor(accessor: object): number {
    accessors.push(accessor);
    return accessors.length - 1;
  }

  function addFloats(values: readonly number[], type: Shape, view: object = {}): number {
    const size = SIZES[type];
    const getLimit = (pick: (a: number, b: number) => number) =>
      Array.from({ length: size }, (_, k) =>
        Math.fround(values.reduce((best, v, i) => (i % size === k ? pick(best, v) : best), values[k] ?? 0)),
      );
    return addAccessor({
      bufferView: store(new Float32Array(values), view),
      componentType: FLOAT,
      count: values.length / size,
      type,
      min: getLimit(Math.min),
      max: getLimit(Math.max),
    });
  }
  /** Adds four bytes for each vertex. With `normalized` in `more`, 255 stands for 1. */
  const addVertexBytes = (values: readonly number[], more: object = {}) =>
    addAccessor({
      bufferView: store(new Uint8Array(values), VERTICES),
      componentType: UNSIGNED_BYTE,
      count: values.length / 4,
      type: 'VEC4',
      ...more,
    });

  return {
    bufferViews,
    accessors,
    toBuffer: () => Buffer.concat(chunks),
    addFloats,
    addPoints: (values: readonly number[]) => addFloats(values, 'VEC3', VERTICES),
    addBytes: (values: readonly number[]) => addVertexBytes(values),
    addFractions: (values: readonly number[]) => addVertexBytes(values, { normalized: true }),
    /** Adds normals with one byte for each of their three numbers. A fourth byte keeps the vertices aligned. */
    addSmallNormals(values: readonly number[]): number {
      const data = new Int8Array((values.length / 3) * 4);
      values.forEach((v, i) => {
        data[Math.floor(i / 3) * 4 + (i % 3)] = Math.round(v * 127);
      });
      return addAccessor({
        bufferView: store(data, { ...VERTICES, byteStride: 4 }),
        componentType: BYTE,
        normalized: true,
        count: values.length / 3,
        type: 'VEC3',
      });
    },
    /** Adds the vertex indices of triangles. They take two bytes each if the mesh has few enough vertices. */
    addIndex(values: readonly number[], vertexCount: number): number {
      const isLong = vertexCount > 65535;
      return addAccessor({
        bufferView: store(isLong ? new Uint32Array(values) : new Uint16Array(values), INDICES),
        componentType: isLong ? UNSIGNED_INT : UNSIGNED_SHORT,
        count: values.length,
        type: 'SCALAR',
      });
    },
    addMatrices: (values: readonly number[]) =>
      addAccessor({
        bufferView: store(new Float32Array(values), {}),
        componentType: FLOAT,
        count: values.length / SIZES.MAT4,
        type: 'MAT4',
      }),
  };
}
export type BinaryPart = ReturnType<typeof createBinaryPart>;
