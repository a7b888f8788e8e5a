import { type Object3D, Vector3 } from 'three';

/** Returns the height of the neck in world coordinates, or undefined until the model has loaded. */
export function getNeckHeight(body: Object3D): number | undefined {
  // Bones have different names in classic characters and in all others.
  const head = body.getObjectByName('Head') ?? body.getObjectByName('J_Bip_C_Head');
  return head?.getWorldPosition(new Vector3()).y;
}
