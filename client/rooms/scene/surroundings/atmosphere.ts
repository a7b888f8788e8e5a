/*
 * Gives a room its background colour, fog, tone mapping exposure, sky light and sun, all looked up
 * by theme in one table. `setAtmosphere` writes the entry onto the scene and the renderer, and
 * `hangSun` turns its sun colour and strength into a light with fitting shadows. The returned
 * `dispose` frees only the sun; it doesn't remove the lights or reset the background, the fog or
 * the exposure.
 */
import {
  Color,
  DirectionalLight,
  Fog,
  FogExp2,
  HemisphereLight,
  type Scene,
  Vector3,
  type WebGLRenderer,
} from 'three';
import type { SceneTheme } from './sceneTheme.ts';

type Light = readonly [color: string, strength: number];

type Atmosphere = {
  readonly background: string;
  /**
   * A function, so that each call of `setAtmosphere` creates its own fog instead of sharing one
   * from the table.
   */
  readonly fog?: () => Fog | FogExp2;
  readonly exposure: number;
  readonly sky: Light;
  /** The colour of the light that is reflected by the floor. */
  readonly ground: string;
  readonly sun: Light;
};

const PLAIN: Atmosphere = {
  background: '#202725',
  exposure: 1.1,
  sky: ['#e4f0f3', 1.8],
  ground: '#64705a',
  sun: ['#fff1d9', 2.2],
};

const ATMOSPHERES: Readonly<Record<SceneTheme, Atmosphere>> = {
  Lounge: {
    background: '#bdc9cb',
    // Nothing is fogged up to a distance of 35, and everything is from 85 on. The fog has the
    // background's colour, so distant objects fade into it.
    fog: () => new Fog('#bdc9cb', 35, 85),
    exposure: 1.1,
    sky: ['#e4f0f3', 1.3],
    ground: '#88755b',
    sun: ['#fff1d9', 2.2],
  },
  NightLounge: {
    background: '#49394f',
    exposure: 1.15,
    sky: ['#d2badb', 0.95],
    ground: '#785040',
    sun: ['#ffe4d0', 1.15],
  },
  GameRoom: {
    background: '#5e4a3e',
    exposure: 1.1,
    sky: ['#fff0e0', 1.15],
    ground: '#a35f3c',
    sun: ['#ffe8d0', 1],
  },
  Campfire: {
    background: '#071018',
    fog: () => new FogExp2('#13211e', 0.006),
    exposure: 1.28,
    sky: ['#6f85a6', 1.2],
    ground: '#64705a',
    sun: ['#b2c6e4', 0.95],
  },
  Cinema: {
    background: '#2b1c22',
    exposure: 1.1,
    sky: ['#ffd6c4', 1.05],
    ground: '#4a1418',
    sun: ['#ffd9bf', 0.55],
  },
  Den: PLAIN,
  Plain: PLAIN,
};

/** The position of the sun, and the distance from the middle of the room up to which objects cast shadows. */
const INDOORS = { from: new Vector3(-9, 12, 8), reach: 15, far: 40, mapSize: 1024 };
const OUTDOORS = { from: new Vector3(-16, 26, -22), reach: 30, far: 80, mapSize: 2048 };

function hangSun(theme: SceneTheme, [color, strength]: Light): DirectionalLight {
  const sun = new DirectionalLight(color, strength);
  // This sun casts no shadows, so it needs no shadow camera.
  if (theme === 'Plain') {
    sun.position.set(4, 10, 7);
    return sun;
  }
  const { from, reach, far, mapSize } = theme === 'Campfire' ? OUTDOORS : INDOORS;
  // Copies the position, because the vector in the table is shared by several themes.
  sun.position.copy(from);
  sun.castShadow = true;
  const { shadow } = sun;
  shadow.mapSize.setScalar(mapSize);
  shadow.radius = 4;
  // The two offsets keep lit surfaces from casting striped shadows on themselves. Much larger
  // values would detach shadows from their objects.
  shadow.normalBias = 0.025;
  shadow.bias = -2e-4;
  // The shadow camera sees a square of twice the reach: 30 across 1024 pixels indoors and 60
  // across 2048 outdoors, so shadows are equally sharp in both.
  Object.assign(shadow.camera, { left: -reach, right: reach, top: reach, bottom: -reach, near: 1, far });
  return sun;
}

/** Adds the background, the fog and the two lights that every room has. The builders of the rooms add their own lamps. */
export function setAtmosphere(theme: SceneTheme, scene: Scene, renderer: WebGLRenderer) {
  const { background, fog, exposure, sky, ground, sun } = ATMOSPHERES[theme];
  scene.background = new Color(background);
  scene.fog = fog?.() ?? null;
  renderer.toneMappingExposure = exposure;
  const sunlight = hangSun(theme, sun);
  scene.add(new HemisphereLight(sky[0], ground, sky[1]), sunlight);
  return { dispose: () => sunlight.dispose() };
}
