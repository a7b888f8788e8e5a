import { CustomBlending, OneFactor, SrcAlphaFactor, ZeroFactor } from 'three';

/**
 * Material settings for additive blending. They don't change the canvas's alpha, or the page behind the canvas would look
 * dark around a faint glow.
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
