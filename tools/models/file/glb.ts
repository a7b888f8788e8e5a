/*
 * Turns a model into the bytes of a binary glTF file: JSON that describes the scene, followed by
 * one chunk of numbers. Vertex data, clip data and bone matrices go into one shared binary part,
 * which hands back accessor indexes, and the JSON refers to the numbers by these indexes. So
 * everything must be added before the length of the chunk is read. Nodes keep their indexes from
 * the model, with mesh nodes after them, which lets clips and the skin use those indexes
 * unchanged.
 */
import { Color } from 'three';
import type { Paint } from '../shapes/pieces.ts';
import { type BinaryPart, createBinaryPart, getPaddedLength } from './binaryPart.ts';
import type { Model, ModelClip, ModelSurface } from './model.ts';

/** Converts a model to a binary glTF file. */
export function toGlb(model: Model): Buffer {
  const binary = createBinaryPart();
  const { materials, getMaterial } = createMaterials();
  const isSkinned = model.skin.length > 0;

  const meshes = model.meshes.map(({ name, surfaces }) => ({
    name: `${name}_Shape`,
    primitives: surfaces.map(surface => ({
      material: getMaterial(surface.paint, !!surface.shades),
      ...createPrimitive(surface, binary, { isSkinned, hasExactNormals: !!model.exactNormals }),
    })),
  }));
  const animations = (model.clips ?? []).map(clip => createAnimation(clip, binary));
  // A function, so that a model without a skin adds no matrices. It runs while `json` is built,
  // before `buffers` reads the length. `invert` changes a matrix in place, hence the clone.
  const skins = () => [
    {
      joints: model.skin.map(({ node }) => node),
      inverseBindMatrices: binary.addMatrices(
        model.skin.flatMap(({ rest }) => rest.clone().invert().toArray()),
      ),
    },
  ];
  // Normals stored as bytes aren't part of core glTF, so the file must declare the extension, also
  // as required. Empty lists are left out because glTF doesn't allow them.
  const used = [
    ...Object.keys(model.extensions ?? {}),
    ...(model.exactNormals ? [] : ['KHR_mesh_quantization']),
  ];
  const json = {
    asset: { version: '2.0' },
    scene: 0,
    scenes: [{ nodes: model.nodes.flatMap((node, i) => (node.parent === null ? [i] : [])) }],
    nodes: createNodes(model),
    meshes,
    materials,
    ...(isSkinned && { skins: skins() }),
    ...(animations.length && { animations }),
    accessors: binary.accessors,
    bufferViews: binary.bufferViews,
    buffers: [{ byteLength: binary.toBuffer().length }],
    ...(used.length && { extensionsUsed: used }),
    ...(!model.exactNormals && { extensionsRequired: ['KHR_mesh_quantization'] }),
    ...(model.extensions && { extensions: model.extensions }),
  };
  return createContainer(Buffer.from(JSON.stringify(json)), binary.toBuffer());
}

/** Lists the bones first, then a node for each mesh. */
function createNodes({ nodes, meshes, skin }: Model): object[] {
  // Mesh nodes follow the model's own nodes: with 20 nodes, mesh 1 becomes node 21.
  const getChildren = (parent: number) => [
    ...nodes.flatMap((node, i) => (node.parent === parent ? [i] : [])),
    ...meshes.flatMap((mesh, i) => (mesh.parent === parent ? [nodes.length + i] : [])),
  ];
  return [
    ...nodes.map(({ name, position, rotation }, i) => {
      const children = getChildren(i);
      return {
        name,
        ...(position && { translation: position.toArray() }),
        ...(rotation && { rotation: rotation.toArray() }),
        ...(children.length && { children }),
      };
    }),
    ...meshes.map(({ name }, i) => ({ name, mesh: i, ...(skin.length > 0 && { skin: 0 }) })),
  ];
}

/** Creates one material for each paint and reuses it. */
function createMaterials() {
  const materials: object[] = [];
  const known = new Map<string, number>();
  const linear = (color: string) => new Color(color).toArray().map(v => Math.round(v * 1e4) / 1e4);

  function getMaterial({ name, color, roughness, opacity = 1, glows }: Paint, isShaded: boolean): number {
    const key = JSON.stringify([name, color, isShaded]);
    // An unknown key gets the next free index. With three materials that is 3, which isn't below
    // the length, so a material is added there.
    const at = known.get(key) ?? materials.length;
    if (at < materials.length) return at;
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
    known.set(key, at);
    return at;
  }
  return { materials, getMaterial };
}

function createPrimitive(
  { positions, normals, joints, weights, shades, blinkOffsets, index }: ModelSurface,
  binary: BinaryPart,
  { isSkinned, hasExactNormals }: { readonly isSkinned: boolean; readonly hasExactNormals: boolean },
) {
  // `joints` holds positions in the skin's list, not node indexes, and each must fit in one byte.
  // A shade becomes a grey vertex colour that multiplies the paint: 0.5 gives 128, 128, 128, 255.
  return {
    indices: binary.addIndex(index, positions.length / 3),
    attributes: {
      POSITION: binary.addPoints(positions),
      NORMAL: hasExactNormals ? binary.addPoints(normals) : binary.addSmallNormals(normals),
      ...(isSkinned && {
        JOINTS_0: binary.addBytes(joints),
        WEIGHTS_0: binary.addFractions(toWeightBytes(weights)),
      }),
      ...(shades && {
        COLOR_0: binary.addFractions(
          shades.flatMap(shade => [shade, shade, shade, 1].map(v => Math.round(v * 255))),
        ),
      }),
    },
    ...(blinkOffsets && { targets: [{ POSITION: binary.addPoints(blinkOffsets) }] }),
  };
}

function createAnimation({ name, times, tracks }: ModelClip, binary: BinaryPart) {
  // All tracks share these times, so each needs one value per time: four numbers for a rotation,
  // three for a translation.
  const input = binary.addFloats(times, 'SCALAR');
  return {
    name,
    samplers: tracks.map(({ property, values }) => ({
      input,
      output: binary.addFloats(values, property === 'rotation' ? 'VEC4' : 'VEC3'),
    })),
    channels: tracks.map(({ node, property }, i) => ({ sampler: i, target: { node, path: property } })),
  };
}

/** Converts weights to bytes that add up to exactly 255 for each vertex. */
function toWeightBytes(weights: readonly number[]): number[] {
  const bytes = weights.map(w => Math.round(w * 255));
  for (let i = 0; i < bytes.length; i += 4) {
    // Rounding can miss the total: 0.5 and 0.5 give 128 + 128 = 256, so `rest` is -1 and the first
    // byte becomes 127. Four zeros become 255, 0, 0, 0.
    const rest = 255 - (bytes[i] ?? 0) - (bytes[i + 1] ?? 0) - (bytes[i + 2] ?? 0) - (bytes[i + 3] ?? 0);
    bytes[i] = (bytes[i] ?? 0) + rest;
  }
  return bytes;
}

function createContainer(json: Buffer, binary: Buffer): Buffer {
  // Chunks must fill whole groups of four bytes. Spaces keep the JSON valid, and the binary part
  // is already padded. JSON of 101 bytes grows to 104; with 200 binary bytes the file has 12 + 8 +
  // 104 + 8 + 200 = 332.
  const text = Buffer.concat([json, Buffer.alloc(getPaddedLength(json.length) - json.length, ' ')]);
  const head = (...numbers: number[]) => Buffer.from(new Uint32Array(numbers).buffer);
  return Buffer.concat([
    head(0x46546c67, 2, 12 + 8 + text.length + 8 + binary.length),
    head(text.length, 0x4e4f534a),
    text,
    head(binary.length, 0x004e4942),
    binary,
  ]);
}
