import { CustomBlending, OneFactor, SrcAlphaFactor, ZeroFactor } from 'three';

/**
 * Material settings for objects that only add light. They leave the canvas's transparency unchanged, or the page behind it
 * would look dark around a faint glow.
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
