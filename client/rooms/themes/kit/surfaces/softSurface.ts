import { Color, type Material } from 'three';

/** The colours with which the light of a room tints everything in it. */
export type RoomAir = {
  /** The colour of dark corners, which are never black. */
  readonly dusk: string;
  /** The colour that soft edges get from the room's lamps. */
  readonly air: string;
  /** The strength of `air`. Defaults to 1. Dark rooms need more. */
  readonly brim?: number;
};

const SHADE_DEPTH = '0.86';

/**
 * Adds the style that all rooms share to a material. Corners are darker if the geometry contains ambient
 * occlusion, and soft edges catch some of the room's light. `fuzz` is the strength of that light: 1 for cloth, 0.5
 * for paint, 0 for smooth surfaces.
 */
export function softenSurface<Surface extends Material>(
  material: Surface,
  { dusk, air, brim = 1 }: RoomAir,
  fuzz: number,
): Surface {
  const uniforms = {
    dusk: { value: new Color(dusk) },
    air: { value: new Color(air).multiplyScalar(brim * fuzz) },
  };
  // The shader clamps the ambient occlusion, because interpolation can exceed its range at the edge of a shape.
  material.onBeforeCompile = shader => {
    Object.assign(shader.uniforms, uniforms);
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', '#include <common>\nattribute float shade;\nvarying float vShade;')
      .replace('#include <begin_vertex>', '#include <begin_vertex>\nvShade = shade;');
    shader.fragmentShader = shader.fragmentShader
      .replace(
        '#include <common>',
        '#include <common>\nuniform vec3 dusk;\nuniform vec3 air;\nvarying float vShade;',
      )
      .replace(
        '#include <color_fragment>',
        `#include <color_fragment>\ndiffuseColor.rgb *= mix(vec3(1.0), dusk, saturate(vShade) * ${SHADE_DEPTH});`,
      )
      .replace(
        '#include <emissivemap_fragment>',
        `#include <emissivemap_fragment>
float brim = pow(1.0 - saturate(dot(normal, normalize(vViewPosition))), 3.0);
brim *= 0.55 + 0.45 * inverseTransformDirection(normal, viewMatrix).y;
totalEmissiveRadiance += air * mix(vec3(0.12), diffuseColor.rgb, 0.75) * brim;`,
      );
  };
  material.customProgramCacheKey = () => 'softSurface';
  return material;
}
