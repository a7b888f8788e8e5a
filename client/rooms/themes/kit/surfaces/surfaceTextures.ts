import { RepeatWrapping, SRGBColorSpace, type Texture, TextureLoader } from 'three';
import { withTimeout } from '#core/async.ts';

/** Timeout for loading a texture, long enough for a slow connection. After that, the surface keeps its plain colour. */
const LOAD_MS = 60_000;

type SurfaceTextures = {
  readonly map: Texture;
  readonly normalMap: Texture;
  readonly roughnessMap: Texture;
};

type Order = {
  /** The path below `lounge/`, without the suffix that distinguishes the three textures. */
  readonly path: string;
  readonly repeat: readonly [u: number, v: number];
  /**
   * Called with each texture when it has loaded. The callback has to dispose the texture when the room closes, or
   * immediately if it has closed already.
   */
  readonly own: (texture: Texture) => void;
};

/** Loads the colour, normal and roughness maps of a floor or wall. */
export async function loadSurfaceTextures({ path, repeat, own }: Order): Promise<SurfaceTextures> {
  const loader = new TextureLoader();
  const load = async (kind: string) => {
    const texture = await withTimeout(LOAD_MS, loader.loadAsync(`./lounge/${path}-${kind}.jpg`));
    own(texture);
    texture.wrapS = texture.wrapT = RepeatWrapping;
    texture.repeat.set(...repeat);
    texture.anisotropy = 4;
    return texture;
  };
  const [map, normalMap, roughnessMap] = await Promise.all([load('diff'), load('normal'), load('roughness')]);
  map.colorSpace = SRGBColorSpace;
  return { map, normalMap, roughnessMap };
}
