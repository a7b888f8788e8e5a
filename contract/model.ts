type TextModel =
  'text' | 'text or empty' | 'text or null' | 'time' | 'id' | 'name' | 'name or null' | 'color' | 'picture';
type NumberModel = 'number' | 'number or 0';

/**
 * The model of an answer or an event: what those who show it rely on. What it does not name may be anything.
 *
 *   answers<readonly Guest[]>([{ id: 'text', name: 'name', note: 'text or empty', joinedAt: optional('time') }])
 *
 * A record is odd, and left out, without its `'text'`, `'number'`, `'time'` (a text that names a moment) or `'id'` (a text
 * that may come as a number), or where a `'text or null'` is anything else. The others may be missing: `'text or empty'`,
 * `'number or 0'`, `'flag'` (off then), `'color'` (null then), the `'name'` of somebody or something, which loses the
 * characters that nobody sees, and a `'picture'` that shows without a press (null where it lies on a foreign host). A record
 * of nothing but these may be missing as a whole.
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

/** Null, or an empty list, where it is missing or odd. */
export const optional = <const Part extends Model>(part: Part): Optional<Part> => ({ '?': part });

/** A record with any keys, all of whose values look like this. */
export const mapOf = <const Part extends Model>(part: Part) => ({ '*': part }) as const;

/** Ids and the like. */
export const TEXTS = ['text'] as const;
/** Servers, channels, roles. */
export const NAMED = { id: 'text', name: 'name' } as const;
