import { Sprite, SpriteMaterial, type Texture } from 'three';

/** Render order. Higher numbers are drawn on top. */
export const ORDER = { ring: 1, tile: 2, pulse: 3, sign: 4 } as const;

/** Creates a sprite that is visible through everything. Its size is in metres. */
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

/** Removes a sign. Pass false for `isOnly` if other signs use the same texture, so that it isn't disposed. */
export function removeSign(sign: Sprite, isOnly = true): void {
  sign.removeFromParent();
  if (isOnly) sign.material.map?.dispose();
  sign.material.dispose();
}
