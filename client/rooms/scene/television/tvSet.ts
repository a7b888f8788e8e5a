import { Color, Group, Mesh, MeshStandardMaterial, PlaneGeometry } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { DenLayout } from '#contract/places/denLayout.ts';
import { DEFAULT_TV_COLOR, denTv } from '#rules/den/room/tv.ts';
import { CINEMA_SCREEN } from '#rules/rooms/cinema.ts';
import { SIDES, setColor, type Triple } from '#scene/pieces.ts';
import { roundedBox } from '../../themes/kit/roundedBox.ts';
import type { SceneTheme } from '../surroundings/sceneTheme.ts';

type TvSize = {
  /** The z position of the wall behind the television. */
  readonly wall: number;
  readonly color: string;
  readonly width: number;
  readonly height: number;
  /** The height of the television's centre. */
  readonly middle: number;
};

const TELEVISIONS: Readonly<Record<SceneTheme, TvSize>> = {
  Lounge: { wall: -12.35, color: '#334f55', width: 6, height: 3.4, middle: 2.9 },
  NightLounge: { wall: -9.65, color: '#2a2036', width: 6.4, height: 3.6, middle: 2.95 },
  GameRoom: { wall: -9.7, color: '#6b3a1e', width: 7.4, height: 4.2, middle: 3.05 },
  Campfire: { wall: -9, color: '#403a32', width: 5.2, height: 3, middle: 3.6 },
  Cinema: {
    wall: CINEMA_SCREEN.z,
    color: '#c99a4a',
    width: CINEMA_SCREEN.width,
    height: CINEMA_SCREEN.height,
    middle: CINEMA_SCREEN.centreHeight,
  },
  // The position of a den's television comes from the den's layout.
  Den: { wall: 0, color: DEFAULT_TV_COLOR, width: 2.6, height: 1.46, middle: 2.35 },
  Plain: { wall: -35.72, color: '#334f55', width: 7, height: 4, middle: 3.3 },
};

/** Distance between the picture and the wall, in metres. */
const SCREEN_DEPTH = 0.175;
const WOOD = '#69452d';

type Part = readonly [size: Triple, at: Triple, color: string];

/** The frame is white, because its material sets the colour, which a den's owner can change. */
const createFrame = ({ width, height }: TvSize): Part => [
  [width + 0.2, height + 0.2, 0.16],
  [0, 0, -0.05],
  '#ffffff',
];
const createInside = ({ width, height }: TvSize): readonly Part[] => [
  [[width, height, 0.2], [0, 0, 0], '#141a21'],
  [[width - 0.2, height - 0.2, 0.08], [0, 0, 0.12], '#313b43'],
];
/** Outdoors, the television hangs between two posts. */
const createPosts = ({ width, middle }: TvSize): readonly Part[] => [
  ...SIDES.map<Part>(side => [[0.3, 5.3, 0.3], [side * (width / 2 + 0.35), 2.6 - middle, 0], WOOD]),
  [[width + 0.9, 0.3, 0.3], [0, 5.2 - middle, 0], WOOD],
];

function build(parts: readonly Part[]): Mesh<ReturnType<typeof roundedBox>, MeshStandardMaterial> {
  const boxes = parts.map(([size, at, color]) =>
    setColor(roundedBox({ size, radius: 0.03, steps: 1 }).translate(...at), new Color(color)),
  );
  const made = new Mesh(
    mergeGeometries(boxes),
    new MeshStandardMaterial({ vertexColors: true, roughness: 0.78 }),
  );
  for (const box of boxes) box.dispose();
  return made;
}

/** Builds the television: a frame with an empty screen that faces +z. */
export function createTvSet(theme: SceneTheme) {
  const size = TELEVISIONS[theme];
  const group = new Group();
  group.position.set(0, size.middle, size.wall);
  const frame = build([createFrame(size)]);
  frame.material.color.set(size.color);
  const inside = build([...createInside(size), ...(theme === 'Campfire' ? createPosts(size) : [])]);
  group.add(frame, inside);

  const height = Math.min(size.height - 0.36, ((size.width - 0.38) * 9) / 16);
  const width = (height * 16) / 9;
  const sheet = new PlaneGeometry(width, height);
  return {
    group,
    /** The geometry of the picture, shared by all layers of the screen. */
    sheet,
    screen: { width, height, depth: SCREEN_DEPTH },
    /** Moves the television to the position that the den's owner chose, and updates its colour. */
    hang(den: DenLayout): void {
      const { x, z, rot } = denTv(den);
      group.position.set(x, size.middle, z);
      group.rotation.y = (rot * Math.PI) / 2;
      frame.material.color.set(den.tvColor ?? DEFAULT_TV_COLOR);
    },
    dispose(): void {
      sheet.dispose();
      for (const part of [frame, inside]) {
        part.geometry.dispose();
        part.material.dispose();
      }
    },
  };
}
