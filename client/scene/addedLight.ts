import { CustomBlending, OneFactor, SrcAlphaFactor, ZeroFactor } from 'three';

/**
 * For the material of what only adds light. It leaves the canvas as clear as it is: a page may be seen through it, and
 * would go dark behind the faintest glow.
 */
export const ADDED_LIGHT = {
  transparent: true,
  depthWrite: false,
  blending: CustomBlending,
  blendSrc: SrcAlphaFactor,
  blendDst: OneFactor,
  blendSrcAlpha: ZeroFactor,
  blendDstAlpha: OneFactor,
} as const;
