type TextModel =
  'text' | 'text or empty' | 'text or null' | 'time' | 'id' | 'name' | 'name or null' | 'color';
type NumberModel = 'number' | 'number or 0';

/**
 * The model of a response or an event names the parts that the client relies on. All other parts can be anything.
 *
 *   answers<readonly Guest[]>([{ id: 'text', name: 'name', note: 'text or empty', joinedAt: optional('time') }])
 *
 * A record is malformed, and left out, if one of these parts is missing: `'text'`, `'number'`, `'time'` (a text with a date
 * and time) or `'id'` (a text that may arrive as a number). It is also malformed if a `'text or null'` is anything else.
 *
 * The other parts can be missing: `'text or empty'`, `'number or 0'`, `'flag'` (then off) and `'color'` (then null). `'name'`
 * is the name of a person or thing, without invisible characters. A record that only has such parts can be missing as a whole.
 */
export type ModelOf<Value> = Value extends string
  ? TextModel | Optional<'time'>
  : Value extends number
    ? NumberModel | Optional<'number'>
    : Value extends readonly (infer Item)[]
      ? readonly [ModelOf<Item>] | Optional<readonly [ModelOf<Item>]>
      : Value extends boolean
        ? 'flag'
        : Value extends object
          ? RecordModel<Value> | Optional<RecordModel<Value>>
          : never;

type RecordModel<Value> = { readonly [Key in keyof Value]?: ModelOf<Value[Key]> };

export type Model =
  TextModel | NumberModel | 'flag' | readonly [Model] | { readonly [key: string]: Model | undefined };

type Optional<Part> = { readonly '?': Part };

/** Marks a part that becomes null or an empty list if it is missing or malformed. */
export const optional = <const Part extends Model>(part: Part): Optional<Part> => ({ '?': part });

/** A record with any keys, whose values all match this model. */
export const mapOf = <const Part extends Model>(part: Part) => ({ '*': part }) as const;

/** For lists of ids and other texts. */
export const TEXTS = ['text'] as const;
/** For servers, channels and roles. */
export const NAMED = { id: 'text', name: 'name' } as const;
