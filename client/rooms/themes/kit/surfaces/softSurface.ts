import { Color, type Material } from 'three';

/** What the air of a room does to everything in it. */
export type RoomAir = {
  /** What corners fall towards: the room's own dusk, never black. */
  readonly dusk: string;
  /** What soft edges catch from the room's lamps. */
  readonly air: string;
  /** How much of it: 1 unless said. Dark rooms need more. */
  readonly brim?: number;
};

const SHADE_DEPTH = '0.86';

/**
 * Gives a material the look that all rooms share: corners fall towards the room's dusk where a geometry knows them,
 * and soft edges catch a little of the room's light. `fuzz` says how much: 1 for cloth, 0.5 for paint, 0 for what is
 * smooth.
 */
export function softenSurface<Surface extends Material>(
  material: Surface,
  { dusk, air, brim = 1 }: RoomAir,
  fuzz = 0.5,
): Surface {
  const uniforms = {
    dusk: { value: new Color(dusk) },
    air: { value: new Color(air).multiplyScalar(brim * fuzz) },
  };
  // At the edge of a shape, its shade is guessed from beyond the edge: it must stay within bounds.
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
