/** What a value must look like: a text for texts, a list with what its items look like, `'*'` for all of a map's entries. */
export type Like<Value> = Value extends string
  ? ''
  : Value extends readonly (infer Item)[]
    ? readonly [Like<Item>]
    : Value extends object
      ? { readonly [Key in keyof Value]?: Like<Value[Key]> }
      : never;

export type Model = '' | readonly [Model] | { readonly [key: string]: Model | undefined };

/** The value without the odd ones among its items and entries. Undefined when it is odd itself. */
export function soundPart(value: unknown, model: Model): unknown {
  if (typeof model !== 'object') return typeof value === typeof model ? value : undefined;
  if (isList(model)) {
    if (!Array.isArray(value)) return undefined;
    return value.map(item => soundPart(item, model[0])).filter(item => item !== undefined);
  }
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return undefined;
  const { '*': entry, ...fields } = model;
  const parts = Object.entries(value).map(([key, part]) => {
    const like = entry ?? fields[key];
    return [key, like === undefined ? part : soundPart(part, like)] as const;
  });
  if (entry !== undefined) return Object.fromEntries(parts.filter(([, part]) => part !== undefined));
  const whole = Object.fromEntries(parts);
  return Object.keys(fields).some(key => whole[key] === undefined) ? undefined : whole;
}

const isList = (model: Model): model is readonly [Model] => Array.isArray(model);

/** The records of a list that can be shown. Fails when the server has sent something else than a list. */
export function soundList<Item>(sent: readonly Item[], like: Like<Item>): readonly Item[] {
  if (!Array.isArray(sent)) throw new TypeError('The answer is no list.');
  return sent.filter(item => soundPart(item, like as Model) !== undefined);
}
