/*
 * Turns the piece lists of `BUILT_PETS` into nested groups of coloured meshes and moves them
 * without animation clips. `build` assembles the groups and hands them to `createPartMotion`,
 * whose returned function sets their rotations, positions and scales anew in each frame from a
 * running clock. Pets of one `createBuiltPets` call share their materials, so a pet frees only its
 * geometries. The outer `dispose` frees the materials and must wait until these pets are gone.
 */
import {
  Color,
  ConeGeometry,
  CylinderGeometry,
  Group,
  MeshPhysicalMaterial,
  type Object3D,
  RepeatWrapping,
  SphereGeometry,
  type Texture,
} from 'three';
import { getMeshes } from '#scene/models.ts';
import { strokeLine } from '#scene/painting.ts';
import { paintTexture, repeatableRandom } from '#scene/paintTexture.ts';
import { createPieceBuilder, type Triple, withBeads } from '#scene/pieces.ts';
import type { PetHop, PetModel, PetStep } from '../body/petModel.ts';
import { BUILT_PETS, type BuiltPet, type PetPaint, type PetPiece } from './builtPets.ts';

/**
 * Spheres have radius 1, so the size of a piece gives half its extent; cones and cylinders have
 * height 1, so their y size is the full height. The hemisphere is the upper half, with its rim at
 * y = 0.
 */
const SHAPES = {
  sphere: () => new SphereGeometry(1, 24, 16),
  bead: () => new SphereGeometry(1, 12, 8),
  cone: () => new ConeGeometry(1, 1, 16),
  cylinder: () => new CylinderGeometry(1, 1, 1, 10),
  hemisphere: () => new SphereGeometry(1, 24, 12, 0, 2 * Math.PI, 0, Math.PI / 2),
};

/** Spheres smaller than this are built from the shape `bead`, which has fewer vertices. In metres. */
const BEAD = 0.045;

const PAINTS = { pink: '#ff9fb5', dark: '#2a2230', white: '#ffffff', gold: '#ffb84a', whisker: '#f5efe6' };

const BLINK_SECONDS = 0.12;
/** An ear twitches while its countdown is above this. */
const TWITCH_ABOVE = 1.3;
const randomWait = (least: number) => least + 3 * Math.random();

function paintFur(): Texture {
  const random = repeatableRandom(3);
  const texture = paintTexture(128, 128, paint => {
    // The texture is multiplied by the vertex colours, so white keeps the coat as it is and the
    // grey hairs darken it slightly. One texture therefore serves coats of every colour.
    paint.fillStyle = '#ffffff';
    paint.fillRect(0, 0, 128, 128);
    for (let hair = 0; hair < 900; hair += 1) {
      const grey = 215 + Math.floor(40 * random());
      const x = 128 * random();
      const y = 128 * random();
      const tilt = 0.6 * random() - 0.3;
      paint.strokeStyle = `rgb(${grey}, ${grey}, ${grey})`;
      strokeLine(paint, [
        [x, y],
        [x + 5 * Math.sin(tilt), y + 5 * Math.cos(tilt)],
      ]);
    }
  });
  texture.wrapS = texture.wrapT = RepeatWrapping;
  texture.repeat.set(3, 3);
  return texture;
}

/**
 * In order: how far pets sit up on their hind legs, in radians; the height of a lying pet, as a fraction of its usual
 * height; how far its head sinks. The head itself keeps its shape.
 */
const SITS_UP = 0.5;
const LYING = 0.76;
const HEAD_SINKS = 0.055;
const STANDING: PetHop = { lift: 0, stretch: 1, tilt: 0 };

/** Returns how far to lift a body that sits up, so that its rump rests on the floor. */
function getRumpLift([, , [, y, z], [, tall, deep] = [1, 1, 1]]: PetPiece): number {
  // Leaning back turns the ellipsoid of the trunk around the origin on the floor. The root is half
  // its height after the turn, and the rest is the new height of its centre. For the dog that is
  // 0.130 - 0.123, so its body is lifted by about 0.007.
  const [across, along] = [Math.cos(SITS_UP), Math.sin(SITS_UP)];
  return Math.hypot(tall * across, deep * along) - y * across - z * along;
}

/**
 * The children keep their positions relative to the group, so `at` becomes the point around which
 * they turn and scale.
 */
const group = ([x, y, z]: Triple, ...children: Object3D[]) => {
  const node = new Group().add(...children);
  node.position.set(x, y, z);
  return node;
};

type PetParts = {
  readonly body: Group;
  readonly head: Group;
  /** The eyes are flattened while the pet closes them. */
  readonly eyes: Group;
  /** Ears or wings. Wings belong to the body instead of the head. */
  readonly ears: readonly Group[];
  readonly tail: Group | undefined;
};

/** Returns a function that moves the parts of a pet. Call it in each frame. */
function createPartMotion(pet: BuiltPet, { body, head, eyes, ears, tail }: PetParts): PetModel['update'] {
  const [trunk] = pet.body;
  // Birds and pets without legs can't sit up, and only settle down.
  const rump = trunk && !pet.glossy && !pet.hasWings ? getRumpLift(trunk) : null;
  const eyeHeight = (pet.eyes[0]?.[2][1] ?? 0) - pet.head.at[1];
  let clock = 10 * Math.random();
  let blinkIn = randomWait(2);
  let twitchIn = randomWait(1.5);
  let twitching = 0;

  function blink(step: number, isAsleep: boolean): void {
    blinkIn -= step;
    // The countdown runs on below zero, and the eyes stay closed until it passes -0.12. Then the
    // next wait of 2.2 to 5.2 seconds begins.
    if (blinkIn < -BLINK_SECONDS) blinkIn = randomWait(2.2);
    eyes.scale.y = isAsleep ? 0.15 : blinkIn < 0 ? 0.12 : 1;
    // The eyes scale around the pivot of the head, which would pull them down. For the cat, 0.07
    // above the pivot, a blink leaves 0.12 * 0.07, and this adds the missing 0.88 * 0.07.
    eyes.position.y = (1 - eyes.scale.y) * eyeHeight;
  }
  function flapWings(isMoving: boolean): void {
    const flap = isMoving ? 0.5 * Math.sin(18 * clock) : 0.08 * Math.sin(2 * clock);
    for (const [index, wing] of ears.entries()) wing.rotation.z = index === 0 ? flap : -flap;
  }
  function twitchEars(step: number): void {
    twitchIn -= step;
    if (twitchIn < 0) {
      twitchIn = randomWait(1.5);
      twitching = Math.floor(Math.random() * ears.length);
    }
    // Each new wait starts at 1.5 or more, so a twitch begins at once and lasts until the
    // countdown reaches 1.3. There the sine is zero, and the ear comes to rest without a jump.
    const turn = twitchIn > TWITCH_ABOVE ? 0.25 * Math.sin(60 * (twitchIn - TWITCH_ABOVE)) : 0;
    for (const [index, ear] of ears.entries()) ear.rotation.z = index === twitching ? turn : 0;
  }
  function lookAround(): void {
    head.rotation.set(
      pet.bob * Math.sin(1.3 * clock),
      0.25 * Math.sin(0.5 * clock),
      0.06 * Math.sin(0.9 * clock),
    );
  }
  /** Makes the pet stand, hop, sit or lie. The head keeps its shape while the body gets flatter. */
  function setBody(pose: PetStep['pose'], hop: PetHop): void {
    const isUp = pose === 'sit' && rump !== null;
    body.rotation.x = isUp ? -SITS_UP : hop.tilt;
    body.position.y = isUp ? rump : hop.lift;
    // The head leans back with the body by 0.5. Turning it forward by 0.4 leaves the face only
    // slightly raised.
    if (isUp) head.rotation.x += 0.8 * SITS_UP;
    const rest = pose === 'lie' ? LYING : pose === 'sit' && !isUp ? 0.9 : 1;
    head.scale.y = 1 / rest;
    // The body's scale also shrinks this offset, so it is divided by `rest` first: 0.055 / 0.76 *
    // 0.76 gives a sink of 0.055 again.
    head.position.y = pet.head.at[1] - (pose === 'lie' ? HEAD_SINKS / rest : 0);
    const breath = Math.sin(2.6 * clock) * (pet.glossy ? 0.06 : 0.02);
    // Width and depth shrink as the height grows: a stretch of 1.25 makes the body 0.8 times as
    // wide.
    body.scale.set(1 / hop.stretch, rest * hop.stretch + breath, 1 / hop.stretch);
  }

  return (step, { moving, pose, hop = STANDING }) => {
    clock += step;
    blink(step, pose === 'lie');
    if (tail && pet.tail) {
      const wag = Math.sin(clock * pet.tail.wag * (moving ? 1.6 : 1));
      tail.rotation.set(0.1 * Math.sin(2 * clock), 0.45 * wag, 0);
    }
    if (pet.hasWings) flapWings(moving);
    else twitchEars(step);
    // Must come before `setBody`, which adds to the head's rotation while the pet sits up;
    // afterwards it would overwrite that.
    lookAround();
    setBody(pose, hop);
  };
}

/** Creates pets from simple shapes. They breathe, blink and twitch their ears. */
export function createBuiltPets(contactShadow: () => Object3D) {
  const builder = createPieceBuilder(SHAPES);
  const materials = new Map<string, MeshPhysicalMaterial>();

  function getMaterial(kind: 'coat' | 'eye' | 'jelly'): MeshPhysicalMaterial {
    const known = materials.get(kind);
    if (known) return known;
    const roughness = { coat: 0.85, eye: 0.3, jelly: 0.25 }[kind];
    // Colours are stored in the vertices, so pets with different coats can share one material of
    // each kind.
    const material = new MeshPhysicalMaterial({ roughness, vertexColors: true });
    if (kind === 'coat') material.map = paintFur();
    if (kind === 'jelly') {
      material.transparent = true;
      material.opacity = 0.88;
    }
    materials.set(kind, material);
    return material;
  }
  function getPaint(paint: PetPaint, petColor: string, isGlossy: boolean) {
    const isCoat = paint === 'main' || paint === 'light';
    const color = new Color(isCoat ? petColor : PAINTS[paint]);
    if (paint === 'light') color.lerp(new Color('#fffaf2'), 0.6);
    const isEye = paint === 'dark' || paint === 'white';
    return { color, material: getMaterial(isEye ? 'eye' : isGlossy && paint === 'main' ? 'jelly' : 'coat') };
  }

  function assemble(kind: number, pet: BuiltPet, color: string): PetParts {
    const part = (name: string, pieces: readonly PetPiece[]) => {
      const meshes = builder.buildColored(`${kind}:${name}`, withBeads(pieces, BEAD), paint =>
        getPaint(paint, color, pet.glossy === true),
      );
      // Dark noses use the material of the eyes, too, and so cast no shadow either.
      for (const mesh of meshes) mesh.castShadow = mesh.material !== materials.get('eye');
      return meshes;
    };
    const [headX, headY, headZ] = pet.head.at;
    const fromHead = ([x, y, z]: Triple): Triple => [x - headX, y - headY, z - headZ];

    // Wings hang on the body, whose origin is on the floor, so their position is used unchanged.
    // Ears hang on the head and need theirs measured from its pivot.
    const ears = pet.ears.map(({ at, pieces }, index) =>
      group(pet.hasWings ? at : fromHead(at), ...part(`ear${index}`, pieces)),
    );
    const eyes = group(
      [0, 0, 0],
      ...part(
        'eyes',
        pet.eyes.map(([shape, paint, at, ...rest]) => [shape, paint, fromHead(at), ...rest]),
      ),
    );
    const head = group(pet.head.at, ...part('head', pet.head.pieces), eyes);
    const tail = pet.tail && group(pet.tail.at, ...part('tail', pet.tail.pieces));
    const body = group([0, 0, 0], ...part('body', pet.body), head);
    for (const ear of ears) (pet.hasWings ? body : head).add(ear);
    if (tail) body.add(tail);
    return { body, head, eyes, ears, tail };
  }

  return {
    build(kind: number, color: string): PetModel | null {
      const pet = BUILT_PETS[kind];
      if (!pet) return null;
      const parts = assemble(kind, pet, color);
      // The shadow is beside the body, not inside it, so that it stays on the floor while the body
      // hops, tilts and stretches.
      const object = group([0, 0, 0], parts.body, contactShadow());
      object.name = 'character-pet';
      return {
        object,
        update: createPartMotion(pet, parts),
        dispose() {
          for (const { geometry } of getMeshes(parts.body)) geometry.dispose();
          object.clear();
        },
      };
    },
    dispose(): void {
      builder.dispose();
      for (const material of materials.values()) {
        // Disposing a material doesn't free its texture.
        material.map?.dispose();
        material.dispose();
      }
      materials.clear();
    },
  };
}
