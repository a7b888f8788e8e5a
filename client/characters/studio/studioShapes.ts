import { Box3, type BufferGeometry, SkinnedMesh, type Vector3 } from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { createRecentCache } from '#core/records/recentCache.ts';
import { getMeshes } from '#scene/models.ts';
import { type Cloth, createClothGeometry, cutCloth, getCloth, getClothPoints } from './cloth.ts';
import {
  createGarments,
  type Fitting,
  type Garment,
  getStudioSlot,
  PARTS,
  SKIRT_BONES,
  type StudioSlot,
} from './garments.ts';
import { type Landmarks, shapeStudioBody } from './studioBody.ts';

/** A piece of clothing, or of visible skin, ready to be drawn. */
type StudioShape = {
  readonly slot: StudioSlot;
  /** The mesh whose material the shape uses. */
  readonly source: SkinnedMesh;
  readonly geometry: BufferGeometry;
};

/** Enough for a room full of people who all wear something different. */
const MAX_SHAPES = 72;
const shapes = createRecentCache<readonly StudioShape[]>(MAX_SHAPES);

/**
 * Returns functions that cut, fit and bend everything someone wears. Each is fast and returns a part of it. Results are
 * cached for everyone with the same style and proportions.
 */
export function studioShapeSteps(
  fitting: Fitting,
  appearance: CharacterAppearance,
): (() => readonly StudioShape[])[] {
  const { body, isFeminine, styles, wearer } = fitting;
  const skin = getMeshes(wearer).flatMap(mesh =>
    mesh instanceof SkinnedMesh && getStudioSlot(mesh) === 'skin' ? [mesh] : [],
  );
  const bones = [
    ...(skin[0]?.skeleton.bones.map(({ name }) => name) ?? []),
    ...SKIRT_BONES.map(({ name }) => name),
  ];
  const proportions = [isFeminine, appearance.build, appearance.chest, appearance.hips, appearance.glutes];
  const bend = ({ cloth, ...garment }: Garment): StudioShape => ({
    ...garment,
    geometry: createClothGeometry(cloth, bones, at => shapeStudioBody(at, body, appearance)),
  });
  const clothes = PARTS.map(
    part => () =>
      shapes.getOrCreate([part, styles[part], ...proportions].join(), () =>
        createGarments(fitting, part).map(bend),
      ),
  );
  const bareSkin = () =>
    shapes.getOrCreate(['skin', styles.top, styles.bottom, styles.shoes, ...proportions].join(), () =>
      skin.map(source => bend({ slot: 'skin', source, cloth: visibleSkin(getCloth(source), fitting) })),
    );
  return [...clothes, bareSkin];
}

/** Returns the skin outside of clothes. Skin under them would clip through when they bend. */
function visibleSkin(skin: Cloth, fitting: Fitting): Cloth {
  const getBox = (part: 'top' | 'bottom' | 'shoes'): Box3 => {
    const points = createGarments(fitting, part).flatMap(({ cloth }) => [...getClothPoints(cloth)]);
    if (points.length === 0) throw new Error(`Anime outfit is missing anime-${part}.`);
    return new Box3().setFromPoints(points.map(({ at }) => at));
  };
  const { hips, neck, unit, armLimit, thighTop }: Landmarks = fitting.body;
  const top = getBox('top');
  const legLines = {
    Trousers: getBox('bottom').min.y + 0.04 * unit,
    Shorts: thighTop,
    // On a seat, a skirt rests on the thighs, and their upper ends would clip through it.
    Skirt: thighTop - 0.18 * unit,
  };
  const legLine = legLines[fitting.styles.bottom];
  const shoeTop = getBox('shoes').max.y - 0.025 * unit;
  const isBare = ({ x, y }: Vector3) =>
    y > neck.y - 0.09 * unit || (Math.abs(x) > armLimit && y > hips + 0.12) || y < legLine;
  const isSeen = ({ x, y }: Vector3) =>
    y > shoeTop &&
    (y > neck.y - 0.045 * unit || y < legLine || x < top.min.x + 0.04 * unit || x > top.max.x - 0.04 * unit);
  const isCut = ({ y }: Vector3) => fitting.styles.bottom === 'Skirt' && y < hips;
  return cutCloth(skin, at => (isCut(at) ? legLine - 0.001 - at.y : 1)).filter(
    corners => corners.every(({ at }) => isBare(at)) && corners.some(({ at }) => isSeen(at)),
  );
}
