/**
 * What an answer or an event must look like for those who show it: `''` any text, `'?'` a text or nothing, `'time'` a
 * text that names a moment, `'id'` a text that may come as a number, `0` a number, a list with what its items look like,
 * `'*'` for all of a map's entries, and `{ '?': … }` for what may be missing. Where it is missing, a
 * `'text'` is empty, a `'number'` is 0 and a flag, `false`, is off: a record of nothing but these may be missing as a
 * whole. A `'name'` is such a text that names somebody or something, without characters that nobody sees, and a
 * `'?name'` may be missing. A `'color'` that is none is null. What is not named may be anything.
 */
export type Like<Value> = Value extends string
  ? '' | '?' | 'time' | 'id' | 'text' | 'name' | '?name' | 'color' | { readonly '?': 'time' }
  : Value extends number
    ? 0 | 'number' | { readonly '?': 0 }
    : Value extends readonly (infer Item)[]
      ? readonly [Like<Item>] | { readonly '?': readonly [Like<Item>] }
      : Value extends boolean
        ? false
        : Value extends object
          ? LikeRecord<Value> | { readonly '?': LikeRecord<Value> }
          : never;

type LikeRecord<Value> = { readonly [Key in keyof Value]?: Like<Value[Key]> };

export type Model =
  | ''
  | '?'
  | 'time'
  | 'id'
  | 'text'
  | 'name'
  | '?name'
  | 'color'
  | 'number'
  | 0
  | false
  | readonly [Model]
  | { readonly [key: string]: Model | undefined };

/** Ids and the like. */
export const TEXTS = [''] as const;
/** Servers, channels, roles. */
export const NAMED = { id: '', name: 'name' } as const;
