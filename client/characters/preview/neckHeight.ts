import { type Object3D, Vector3 } from 'three';

/** Where the head of a character begins, in the world; nothing until its model has come. */
export function neckHeight(body: Object3D): number | undefined {
  // Classic people have joints of their own names.
  const head = body.getObjectByName('Head') ?? body.getObjectByName('J_Bip_C_Head');
  return head?.getWorldPosition(new Vector3()).y;
}
