/*
 * Draws a jacket's front by patching three.js's built-in shaders: the vertex stage passes on the
 * position before skinning, so the pattern stays on the cloth as it moves.
 */
import type { Material } from 'three';

/**
 * Pockets rise outwards, from 0.112 above the hips at 0.06 from the middle to 0.128 at 0.14.
 */
const PATTERN = `
if (garmentPlace.z < -0.025) {
  float aside = abs(garmentPlace.x);
  float zip = 1.0 - smoothstep(0.004, 0.007, aside);
  float piping = 1.0 - smoothstep(0.009, 0.013, aside);
  float seam = abs(garmentPlace.y - JACKET_HIPS - 0.10 - 0.2 * aside);
  float pocket = step(0.06, aside) * step(aside, 0.14) * (1.0 - smoothstep(0.003, 0.007, seam));
  diffuseColor.rgb *= mix(1.0, 0.35, max(piping, pocket));
  diffuseColor.rgb = mix(diffuseColor.rgb, vec3(0.65), zip);
}`;

/**
 * Adds a zip between dark piping, and two slanting pockets, to the front of a top. `hips` is the
 * height of its wearer's hips.
 */
export function addJacketPattern(material: Material, hips: number): void {
  const height = hips.toFixed(4);
  material.onBeforeCompile = shader => {
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', '#include <common>\nvarying vec3 garmentPlace;')
      .replace('#include <begin_vertex>', '#include <begin_vertex>\ngarmentPlace = position;');
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', '#include <common>\nvarying vec3 garmentPlace;')
      .replace(
        '#include <color_fragment>',
        `#include <color_fragment>\n${PATTERN.replace('JACKET_HIPS', height)}`,
      );
  };
  // The height is a constant in the shader's source, so without it in this key, jackets for
  // different hips could share one compiled program.
  material.customProgramCacheKey = () => `anime-jacket:${height}`;
}
