import { CustomBlending, OneFactor, SrcAlphaFactor, ZeroFactor } from 'three';

/**
 * Material settings for objects that only add light. They keep the canvas as transparent as it is, or the page behind it
 * would go dark around the faintest glow.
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
