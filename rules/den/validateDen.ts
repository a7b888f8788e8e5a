import type { DenLayout } from '#contract/places/denLayout.ts';
import { isKeyOf } from '../keys.ts';
import { DEN_PRESETS } from './presets.ts';
import { pendantInvalid } from './room/pendant.ts';
import { DEFAULT_DEN_SIZE, DEN_SIZES } from './room/size.ts';
import {
  ceilingStyles,
  DEN_MOODS,
  DEN_VIEWS,
  DEN_WEATHER,
  FLOOR_STYLES,
  WALL_STYLES,
} from './room/styles.ts';
import { tvInvalid } from './room/tv.ts';
import { MAX_WALLS, wallInvalid } from './room/walls.ts';
import { windowsInvalid } from './room/windows.ts';
import { itemInvalid } from './validateItem.ts';
import { isAbsentOr, isFlag, isRecord, isSixDigitColor } from './values.ts';

/** Returns the names of a den's invalid parts, or an empty list if it can be saved. Accepts any input. */
export function validateDen(den: unknown): readonly string[] {
  const fields = isRecord(den) ? den : {};
  const { items, walls } = fields;
  const isKnownSize = DEN_SIZES.some(size => size === fields.size);
  const half = Number(fields.size ?? DEFAULT_DEN_SIZE) / 2;
  const itemsHalf = (isKnownSize ? Number(fields.size) : DEFAULT_DEN_SIZE) / 2;
  const isStyle = (table: object) => (value: unknown) => isKeyOf(table, value);

  const parts: Readonly<Record<string, boolean>> = {
    preset: isKeyOf(DEN_PRESETS, fields.preset),
    colour: isSixDigitColor(fields.wall) && isSixDigitColor(fields.floor),
    mood: isKeyOf(DEN_MOODS, fields.mood),
    view: isKeyOf(DEN_VIEWS, fields.view),
    weather: isAbsentOr(isStyle(DEN_WEATHER), fields.weather),
    photoBoardInitialized: isAbsentOr(isFlag, fields.photoBoardInitialized),
    size: isAbsentOr(() => isKnownSize, fields.size),
    items: Array.isArray(items),
    tvColor: isAbsentOr(isSixDigitColor, fields.tvColor),
    windowPlantPotColor: isAbsentOr(isSixDigitColor, fields.windowPlantPotColor),
    style:
      isAbsentOr(isStyle(FLOOR_STYLES), fields.floorStyle) &&
      isAbsentOr(isStyle(WALL_STYLES), fields.wallStyle) &&
      isAbsentOr(isStyle(ceilingStyles), fields.ceilingStyle) &&
      isAbsentOr(isSixDigitColor, fields.ceilingColor),
    windows: isAbsentOr(windows => !windowsInvalid(windows, half), fields.windows),
    pendant: isAbsentOr(pendant => !pendantInvalid(pendant, half), fields.pendant),
    walls: isAbsentOr(
      () => Array.isArray(walls) && walls.length <= MAX_WALLS && !walls.some(wall => wallInvalid(wall, half)),
      walls,
    ),
    tv: isAbsentOr(tv => !tvInvalid(tv, half), fields.tv),
    item: !Array.isArray(items) || !items.some(item => itemInvalid(item, itemsHalf)),
  };
  return Object.keys(parts).filter(name => !parts[name]);
}

export const isValidDen = (den: unknown): den is DenLayout => validateDen(den).length === 0;
