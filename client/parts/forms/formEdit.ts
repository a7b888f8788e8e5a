import { newWriting, type Writing } from '#core/requests/makeOnce.ts';

/** Fields of a form or a record, by name. */
export type Values = Readonly<Record<string, unknown>>;

/** A field that was changed in a form, and is not saved yet. */
type Change = {
  readonly value: unknown;
  /** The record's value when the change began. */
  readonly over: unknown;
  /** From an earlier opening of the form, and not touched since. */
  readonly isOld: boolean;
};

/** The unsaved changes of a form. Each function below returns the next state after one event. */
export type FormEdit = {
  readonly changes: Readonly<Record<string, Change>>;
  /** Text of an earlier opening whose field someone else has changed since. It is only quoted. */
  readonly outdated: Values;
  /** The values of each save in progress. */
  readonly saving: readonly Values[];
  /** Replaced after every change and every successful save. */
  readonly written: Writing;
};

/** Fields that are kept when the form closes. 'all' for something new, which has no record yet. */
export type Kept = 'all' | readonly PropertyKey[];

export const noEdit = (): FormEdit => ({ changes: {}, outdated: {}, saving: [], written: newWriting() });

type ByField<Value> = Readonly<Record<string, Value>>;

const only = <Value>(all: ByField<Value>, isIn: (field: string, value: Value) => boolean): ByField<Value> =>
  Object.fromEntries(Object.entries(all).filter(([field, value]) => isIn(field, value)));

const each = <Value, Next>(all: ByField<Value>, next: (field: string, value: Value) => Next): ByField<Next> =>
  Object.fromEntries(Object.entries(all).map(([field, value]) => [field, next(field, value)]));

/** The current values of the changed fields. */
export const valuesOf = ({ changes }: Pick<FormEdit, 'changes'>): Values =>
  each(changes, (_, { value }) => value);

/** The user has typed or chosen these values. */
export function afterChange(edit: FormEdit, values: Values, record: Values): FormEdit {
  const over = (field: string) => (edit.changes[field] ? edit.changes[field].over : record[field]);
  const changes = each(values, (field, value) => ({ value, over: over(field), isOld: false }));
  return { ...edit, changes: { ...edit.changes, ...changes }, written: newWriting() };
}

/**
 * The record may have changed. Drops the changes that it already has, and sets older text aside where someone else has
 * changed the field.
 */
export function afterNews(edit: FormEdit, record: Values): FormEdit {
  // The record may or may not have the values that are being saved.
  if (edit.saving.length > 0) return edit;
  const changes = only(edit.changes, (field, { value }) => value !== record[field]);
  const outdated = only(changes, (field, { over, isOld }) => isOld && over !== record[field]);
  const left = only(changes, field => !(field in outdated));
  if (Object.keys(left).length === Object.keys(edit.changes).length) return edit;
  return { ...edit, changes: left, outdated: { ...edit.outdated, ...valuesOf({ changes: outdated }) } };
}

/** The form was closed. Names, switches and choices end with it, unless they are being saved. */
export function afterClose(edit: FormEdit, kept: Kept): FormEdit {
  if (kept === 'all') return edit;
  const saving: Values = Object.assign({}, ...edit.saving);
  const left = only(edit.changes, field => kept.includes(field) || field in saving);
  const changes = each(left, (field, { value, over }) => ({
    value: kept.includes(field) ? value : saving[field],
    over,
    isOld: true,
  }));
  return { ...edit, changes, written: edit.saving.length > 0 ? edit.written : newWriting() };
}

type Saved = {
  readonly sent: Values;
  /** The form's values when "Save" was pressed. Later changes still have to be saved. */
  readonly shown: Values;
  readonly written: Writing;
};

export const afterSave = (edit: FormEdit, { sent, shown, written }: Saved): FormEdit => ({
  changes: only(edit.changes, (field, { value }) => value !== shown[field]),
  outdated: only(edit.outdated, field => !(field in sent)),
  saving: edit.saving.filter(one => one !== sent),
  written: edit.written === written ? newWriting() : edit.written,
});
