import { Box3, MathUtils, type PerspectiveCamera, Points, type Vector3 } from 'three';
import type { CharacterBody } from '../body/characterBody.ts';

/** Fractions of the view's height: from the bottom up to the ground, and free space at the top. */
const GROUND = 0.108;
const HEADROOM = 0.03;
/** Height of the view in metres. It only grows if someone needs more room, so smaller bodies look smaller. */
const USUAL_HEIGHT = 2.25;
/** How far a pet can be from its owner, in metres. */
const PET_REACH = 0.95;

/** Returns how high someone reaches with everything they wear and hold, and how far to the sides. */
function getExtent({ object, petTag }: CharacterBody) {
  const box = new Box3();
  let reach = 0;
  object.updateMatrixWorld(true);
  for (const part of object.children) {
    if (part.name === 'character-pet') reach = PET_REACH;
    else if (part !== petTag && !(part instanceof Points)) box.expandByObject(part);
  }
  const { min, max } = box;
  return { top: Math.max(0, max.y), reach: Math.max(reach, -min.x, max.x, -min.z, max.z) };
}

/**
 * Places the camera so that the whole body is visible from every side, with its feet always at the same height in the view.
 */
export function standOnGround(body: CharacterBody, camera: PerspectiveCamera, target: Vector3): void {
  const { top, reach } = getExtent(body);
  const height = Math.max(USUAL_HEIGHT, top / (1 - GROUND - HEADROOM), (2 * reach) / camera.aspect);
  const away = camera.position.sub(target);
  away.setLength(height / 2 / Math.tan(MathUtils.degToRad(camera.fov / 2)));
  target.y = (0.5 - GROUND) * height;
  away.add(target);
}
