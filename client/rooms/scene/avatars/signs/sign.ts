import { Sprite, SpriteMaterial, type Texture } from 'three';

/** Later ones lie over earlier ones. */
export const ORDER = { ring: 1, tile: 2, pulse: 3, sign: 4 } as const;

/** A picture that always faces the camera, and is seen through everything. Its size is in metres. */
export function createSign(map: Texture, width: number, height: number): Sprite {
  const sign = new Sprite(
    new SpriteMaterial({
      map,
      transparent: true,
      depthTest: false,
      depthWrite: false,
      toneMapped: false,
      fog: false,
    }),
  );
  sign.scale.set(width, height, 1);
  sign.renderOrder = ORDER.sign;
  return sign;
}

/** Takes a sign away; its picture only when nobody else shows it. */
export function removeSign(sign: Sprite, isOnly = true): void {
  sign.removeFromParent();
  if (isOnly) sign.material.map?.dispose();
  sign.material.dispose();
}
