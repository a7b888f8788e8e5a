import { RepeatWrapping, SRGBColorSpace, type Texture, TextureLoader } from 'three';
import { within } from '#core/async.ts';

/** Long enough for a slow line; after it the surface keeps its plain colour. */
const LOAD_MS = 60_000;

type SurfaceTextures = {
  readonly map: Texture;
  readonly normalMap: Texture;
  readonly roughnessMap: Texture;
};

type Order = {
  /** Below `lounge/`, without what tells the three pictures apart. */
  readonly path: string;
  readonly repeat: readonly [u: number, v: number];
  /** Gets each texture as it arrives, to dispose it some day, or at once if its room has closed. */
  readonly own: (texture: Texture) => void;
};

/** What a floor or a wall is made of: its colour, its relief and its shine. */
export async function loadSurfaceTextures({ path, repeat, own }: Order): Promise<SurfaceTextures> {
  const loader = new TextureLoader();
  const load = async (kind: string) => {
    const texture = await within(LOAD_MS, loader.loadAsync(`./lounge/${path}-${kind}.jpg`));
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
