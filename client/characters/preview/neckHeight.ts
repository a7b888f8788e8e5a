import { type Object3D, Vector3 } from 'three';

/** Returns the height of the neck in world coordinates, or undefined until the model has loaded. */
export function getNeckHeight(body: Object3D): number | undefined {
  // The bone has another name in classic characters.
  const head = body.getObjectByName('Head') ?? body.getObjectByName('J_Bip_C_Head');
  return head?.getWorldPosition(new Vector3()).y;
}
