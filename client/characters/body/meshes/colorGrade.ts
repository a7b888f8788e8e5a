/*
 * Shifts the hue, saturation and brightness of a material's base colour and adds a rim glow by
 * inserting GLSL after named chunks of its fragment shader. Any earlier shader hook runs first, so
 * the patches stack. The amounts travel as uniforms, so differently graded materials can share a
 * program.
 */
import { Color, type Material, Vector3 } from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';

/**
 * The 1e-10 terms prevent division by zero for greys and black.
 */
const HSV = `
vec3 gradeToHsv(vec3 c) {
  vec4 p = c.g < c.b ? vec4(c.bg, -1.0, 2.0 / 3.0) : vec4(c.gb, 0.0, -1.0 / 3.0);
  vec4 q = c.r < p.x ? vec4(p.xyw, c.r) : vec4(c.r, p.yzx);
  float d = q.x - min(q.w, q.y);
  return vec3(abs(q.z + (q.w - q.y) / (6.0 * d + 1e-10)), d / (q.x + 1e-10), q.x);
}
vec3 gradeToRgb(vec3 c) {
  vec3 p = abs(fract(c.xxx + vec3(1.0, 2.0 / 3.0, 1.0 / 3.0)) * 6.0 - 3.0);
  return c.z * mix(vec3(1.0), clamp(p - 1.0, 0.0, 1.0), c.y);
}`;

const SHIFT = `
vec3 gradeHsv = gradeToHsv(diffuseColor.rgb);
gradeHsv.x = fract(gradeHsv.x + gradeShift.x);
gradeHsv.y = clamp(gradeHsv.y * gradeShift.y, 0.0, 1.0);
diffuseColor.rgb = gradeToRgb(gradeHsv) * gradeShift.z;`;

/** Rim light: a glow that is strongest at the silhouette. */
const RIM = `
totalEmissiveRadiance += gradeRim * pow(1.0 - clamp(dot(normal, normalize(vViewPosition)), 0.0, 1.0), 2.5) * 1.6;`;

type Grade = Pick<CharacterAppearance, 'hue' | 'sat' | 'bright' | 'rim'>;

export const hasColorGrade = ({ hue, sat, bright, rim }: Grade): boolean =>
  hue !== 0 || sat !== 0 || bright !== 0 || rim !== '';

/**
 * Changes a material's colours and gives it a glowing rim, on top of any earlier changes to its shader. Returns false if
 * there is nothing to change.
 */
export function applyColorGrade(material: Material, grade: Grade): boolean {
  if (!hasColorGrade(grade)) return false;
  const isEmissive = 'emissive' in material;
  // Zeros are neutral: hue 90, sat -100, bright 50 gives (0.25, 0, 1.5), a grey at 1.5 times the
  // brightness.
  const shift = new Vector3(grade.hue / 360, 1 + grade.sat / 100, 1 + grade.bright / 100);
  const rim = new Color(grade.rim || '#000000');
  const compileBefore = material.onBeforeCompile;
  // Read before the hook is replaced, because the default key is the source text of
  // onBeforeCompile.
  const keyBefore = material.customProgramCacheKey();

  material.onBeforeCompile = (shader, renderer) => {
    compileBefore.call(material, shader, renderer);
    shader.uniforms.gradeShift = { value: shift };
    shader.uniforms.gradeRim = { value: rim };
    const after = (chunk: string, code: string) => {
      shader.fragmentShader = shader.fragmentShader.replace(
        `#include <${chunk}>`,
        `#include <${chunk}>\n${code}`,
      );
    };
    after('common', `uniform vec3 gradeShift;\nuniform vec3 gradeRim;\n${HSV}`);
    after('color_fragment', SHIFT);
    // Materials without emissive lack totalEmissiveRadiance, so this code would not compile there;
    // the cache key therefore includes isEmissive.
    if (isEmissive) after('emissivemap_fragment', RIM);
  };
  material.customProgramCacheKey = () => `${keyBefore}:grade:${isEmissive}`;
  material.needsUpdate = true;
  return true;
}
