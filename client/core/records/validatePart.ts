import type { Model } from '#contract/model.ts';
import { isColor } from '#rules/isColor.ts';
import { cleanName } from '#rules/text/cleanName.ts';

const isList = (model: Model): model is readonly [Model] => Array.isArray(model);
const isRecord = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** If the name on the left is missing or invisible, the one on the right is used instead. */
const USER_NAMES: Readonly<Record<string, string>> = {
  displayName: 'userName',
  authorDisplayName: 'authorName',
};

/**
 * Checks a value from the server against a model. Removes invalid items and entries, without affecting the others. Returns
 * undefined if the value itself is invalid, and the same object if all of it is valid.
 */
export function validatePart(value: unknown, model: Model): unknown {
  if (typeof model === 'string') return validValue(value, model);
  if (isList(model)) {
    if (!Array.isArray(value)) return undefined;
    const items = value
      .map(item => (item === null ? undefined : validatePart(item, model[0])))
      .filter(item => item !== undefined);
    return items.length === value.length && items.every((item, index) => item === value[index])
      ? value
      : items;
  }
  const { '?': optional, '*': entry, ...fields } = model;
  if (optional !== undefined) {
    const part = value == null ? undefined : validatePart(value, optional);
    return part ?? (typeof optional === 'object' && isList(optional) ? [] : null);
  }
  if (!isRecord(value)) {
    // The record may have only optional fields, so check an empty one instead.
    const mayBeEmpty = value == null && Object.keys(model).length > 0;
    return mayBeEmpty ? validatePart({}, model) : undefined;
  }
  if (entry !== undefined) {
    const parts = Object.entries(value).map(([key, part]) => [key, validatePart(part, entry)]);
    return Object.fromEntries(parts.filter(([, part]) => part !== undefined));
  }
  let whole = value;
  for (const [key, like] of Object.entries(fields)) {
    let part = like === undefined ? value[key] : validatePart(value[key], like);
    if (part === undefined) return undefined;
    const userName = USER_NAMES[key];
    if (part === '' && userName) part = validatePart(value[userName], 'name');
    if (part !== value[key]) whole = { ...whole, [key]: part };
  }
  return whole;
}

function validValue(value: unknown, model: Extract<Model, string>): unknown {
  const isText = typeof value === 'string';
  switch (model) {
    case 'text':
      return isText ? value : undefined;
    case 'text or empty':
      return isText ? value : '';
    case 'text or null':
      return isText ? value : value == null ? null : undefined;
    case 'name':
      return isText ? cleanName(value) : '';
    case 'name or null':
      return isText ? cleanName(value) : null;
    case 'id':
      return typeof value === 'number' ? `${value}` : isText ? value : undefined;
    case 'time':
      return isText && !Number.isNaN(Date.parse(value)) ? value : undefined;
    case 'number':
      return typeof value === 'number' ? value : undefined;
    case 'number or 0':
      return typeof value === 'number' ? value : 0;
    case 'flag':
      return value === true;
    case 'color':
      return isColor(value) ? value : null;
  }
}

/** Checks the response to a request. Throws if it is invalid. */
export function validateAnswer(answer: unknown, model: Model | undefined): unknown {
  if (model === undefined) return answer;
  const valid = validatePart(answer, model);
  if (valid === undefined) throw new TypeError('The server has sent an odd answer.');
  return valid;
}
