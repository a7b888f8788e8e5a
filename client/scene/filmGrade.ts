import { CustomToneMapping, ShaderChunk, type ToneMapping } from 'three';

const UNCHANGED = 'vec3 CustomToneMapping( vec3 color ) { return color; }';
const GRADED = `vec3 CustomToneMapping( vec3 color ) {
  color = ACESFilmicToneMapping( color );
  float light = dot( color, vec3( 0.2126, 0.7152, 0.0722 ) );
  float dim = pow( 1.0 - light, 6.0 );
  color = mix( vec3( light ), color, 1.16 ) * mix( vec3( 1.03, 1.0, 0.95 ), vec3( 0.98, 0.94, 1.12 ), dim );
  return saturate( color + vec3( 0.0045, 0.0015, 0.009 ) * dim );
}`;

/**
 * Returns the tone mapping for rooms, and for characters everywhere: a filmic curve with slightly violet shadows and
 * slightly stronger colours. Renderers with another tone mapping aren't affected.
 */
export function createFilmGrade(): ToneMapping {
  ShaderChunk.tonemapping_pars_fragment = ShaderChunk.tonemapping_pars_fragment.replace(UNCHANGED, GRADED);
  return CustomToneMapping;
}
