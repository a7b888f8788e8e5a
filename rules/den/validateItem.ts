import { isKeyOf } from '../keys.ts';
import { DEN_CATALOG } from './furniture/catalog.ts';
import type { CatalogEntry } from './furniture/catalogEntry.ts';
import { isPlantingDay } from './furniture/figTree.ts';
import { MAX_LABEL_LENGTH } from './furniture/itemFields.ts';
import { SHELF_PROPS } from './furniture/shelfProps.ts';
import {
  DEN_IMAGE_PATTERN,
  isValidCrop,
  MAX_CAPTION_LENGTH,
  MAX_PINS,
  PIN_IMAGE_PATTERN,
} from './pictures.ts';
import { isBrightness } from './room/pendant.ts';
import { itemBound } from './room/size.ts';
import { isAbsentOr, isQuarterTurn, isRecord, isSixDigitColor, isTextUpTo, isWithin } from './values.ts';

export const MAX_SLOT_LABEL_LENGTH = 24;

const matches = (pattern: RegExp, value: unknown) => typeof value === 'string' && pattern.test(value);

const isPin = (pin: unknown): boolean =>
  isRecord(pin) &&
  matches(PIN_IMAGE_PATTERN, pin.imageUrl) &&
  isAbsentOr(caption => isTextUpTo(MAX_CAPTION_LENGTH, caption), pin.caption) &&
  isAbsentOr(isValidCrop, pin.imageCrop);

const isSlot = (slot: unknown): boolean =>
  slot === null ||
  (isRecord(slot) &&
    isKeyOf(SHELF_PROPS, slot.prop) &&
    isAbsentOr(label => isTextUpTo(MAX_SLOT_LABEL_LENGTH, label), slot.label) &&
    isAbsentOr(isSixDigitColor, slot.color) &&
    isAbsentOr(url => slot.prop === 'card' && matches(DEN_IMAGE_PATTERN, url), slot.imageUrl) &&
    isAbsentOr(crop => slot.imageUrl != null && isValidCrop(crop), slot.imageCrop));

const isListOf = (isOne: (value: unknown) => boolean, longest: number, value: unknown) =>
  Array.isArray(value) && value.length <= longest && value.every(isOne);

type Item = Readonly<Record<string, unknown>>;

/** Returns true if a piece of this type can have the field with this value. */
type FieldCheck = (value: unknown, entry: CatalogEntry, item: Item) => boolean;

const OPTIONAL_FIELDS: Readonly<Record<string, FieldCheck>> = {
  color: isSixDigitColor,
  cushionColor: (value, { tints }) => tints?.cushionColor !== undefined && isSixDigitColor(value),
  potColor: (value, { tints }) => tints?.potColor !== undefined && isSixDigitColor(value),
  accentColor: (value, { tints }) => tints?.accentColor !== undefined && isSixDigitColor(value),
  frameColor: (value, { tints }) => tints?.frameColor !== undefined && isSixDigitColor(value),
  imageUrl: (value, { content }) => content === 'picture' && matches(DEN_IMAGE_PATTERN, value),
  imageCrop: (value, _, item) => item.imageUrl != null && isValidCrop(value),
  pins: (value, { content }) => content === 'pins' && isListOf(isPin, MAX_PINS, value),
  text: (value, { content }) =>
    content === 'text' && isTextUpTo(MAX_LABEL_LENGTH, value) && `${value}`.trim() !== '',
  textColor: (value, { content }) => content === 'text' && isSixDigitColor(value),
  variant: (value, { variants }) => variants !== undefined && isKeyOf(variants, value),
  planted: (value, { content }) => content === 'planted' && isPlantingDay(value),
  brightness: (value, { brightness }) => brightness === true && isBrightness(value),
  heightOffset: (value, { heightRange }) => heightRange !== undefined && isWithin(value, ...heightRange),
  slots: (value, { slots }) => slots !== undefined && isListOf(isSlot, slots.length, value),
};

/**
 * True if a piece breaks a rule: its type is unknown, it is outside the room, or it has a field that this type can't have.
 */
export function itemInvalid(item: unknown, half: number): boolean {
  if (!isRecord(item) || !isKeyOf(DEN_CATALOG, item.type)) return true;
  const entry = DEN_CATALOG[item.type];
  const bound = itemBound(item.type, half);
  return !(
    isWithin(item.x, -bound, bound) &&
    isWithin(item.z, -bound, bound) &&
    isQuarterTurn(item.rot) &&
    Object.entries(OPTIONAL_FIELDS).every(([field, isAllowed]) =>
      isAbsentOr(value => isAllowed(value, entry, item), item[field]),
    )
  );
}
