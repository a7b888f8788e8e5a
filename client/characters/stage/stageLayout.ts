/** Wide enough for a pet to walk around its owner. */
export const PET_STAGE_RADIUS = 1.2;
const RADIUS = 0.57;
const GAP = 0.04;

type StagePosition = {
  readonly x: number;
  readonly radius: number;
  /** People at the sides are turned towards the middle. */
  readonly yaw: number;
};

export const getStageRadius = (hasPet: boolean) => (hasPet ? PET_STAGE_RADIUS : RADIUS);

/** Puts people side by side around the middle. `radii` are those of their platforms. */
export function placeOnStage(radii: readonly number[]): { places: readonly StagePosition[]; width: number } {
  const width = radii.reduce((sum, radius) => sum + 2 * radius + GAP, -GAP);
  let edge = -width / 2;
  const places = radii.map(radius => {
    const x = edge + radius;
    edge += 2 * radius + GAP;
    return { x, radius, yaw: radii.length === 1 ? 0.12 : -0.12 * x };
  });
  return { places, width: Math.max(0, width) };
}

/** Half the height that the view needs to show people from head to foot. */
const halfHeight = (count: number) => (count > 1 ? 1.45 : 1.28);

/** Half the height that the view needs to also show the whole row at this aspect ratio. */
export const getStageHalfHeight = (count: number, width: number, aspect: number) =>
  Math.max(halfHeight(count), width / 2 / aspect + 0.05);

/** Width of one person's place in a row of `count` people, in heights of the view. Less if the row has to shrink to fit. */
export const getVisibleWidth = (count: number, hasPet: boolean) =>
  (2 * getStageRadius(hasPet) + GAP) / 2 / halfHeight(count);
