/**
 * Pure functions for the unsaved changes of a form: `afterChange`, `afterSave`, `afterRecordChange` and `afterClose` each
 * return the next state after an event. A changed field stays in `changes` until the record contains its value. When the
 * form closes, only `kept` fields stay in `changes`. They are dropped if someone else changes them in the record before
 * the user edits them again.
 */

/** Fields of a form or a record, by name. */
export type Values = Readonly<Record<string, unknown>>;

/** A field that was changed in a form and is not saved yet. */
export type Change = {
  readonly value: unknown;
  /** The record's value when the change was started. */
  readonly original: unknown;
  /** True if the form was closed and reopened since the field was changed. */
  readonly isFromEarlierOpening: boolean;
};

export type FormEdit = {
  readonly changes: Readonly<Record<string, Change>>;
  /** The values of each save in progress. */
  readonly saving: readonly Values[];
};

/** Fields that are kept when the form closes. 'all' for something new, which has no record yet. */
export type KeptFields = 'all' | readonly PropertyKey[];

export const noEdit = (): FormEdit => ({ changes: {}, saving: [] });

type ByField<Value> = Readonly<Record<string, Value>>;

const filterFields = <Value>(
  all: ByField<Value>,
  isIn: (field: string, value: Value) => boolean,
): ByField<Value> => Object.fromEntries(Object.entries(all).filter(([field, value]) => isIn(field, value)));

const mapFields = <Value, Next>(
  all: ByField<Value>,
  next: (field: string, value: Value) => Next,
): ByField<Next> =>
  Object.fromEntries(Object.entries(all).map(([field, value]) => [field, next(field, value)]));

/** Returns the current values of the changed fields. */
export const getChangedValues = ({ changes }: Pick<FormEdit, 'changes'>): Values =>
  mapFields(changes, (_, { value }) => value);

/** Call this when the user has typed or chosen `values`. */
export function afterChange(edit: FormEdit, values: Values, record: Values): FormEdit {
  const changes = mapFields(values, (field, value) => {
    const earlier = edit.changes[field];
    return { value, original: earlier ? earlier.original : record[field], isFromEarlierOpening: false };
  });
  return { ...edit, changes: { ...edit.changes, ...changes } };
}

/**
 * Call this when the record may have changed. Drops changes that it already contains, and those from an earlier opening of
 * the form if someone else has changed the field since.
 */
export function afterRecordChange(edit: FormEdit, record: Values): FormEdit {
  // Wait until all saves have finished, because the record may or may not contain their values.
  if (edit.saving.length > 0) return edit;
  const changes = filterFields(
    edit.changes,
    (field, { value, original, isFromEarlierOpening }) =>
      value !== record[field] && !(isFromEarlierOpening && original !== record[field]),
  );
  return Object.keys(changes).length === Object.keys(edit.changes).length ? edit : { ...edit, changes };
}

/** Call this when the form closes. Keeps only the `kept` fields, and fields that are being saved. */
export function afterClose(edit: FormEdit, kept: KeptFields): FormEdit {
  if (kept === 'all') return edit;
  const saving: Values = Object.assign({}, ...edit.saving);
  const left = filterFields(edit.changes, field => kept.includes(field) || field in saving);
  const changes = mapFields(left, (field, { value, original }) => ({
    value: kept.includes(field) ? value : saving[field],
    original,
    isFromEarlierOpening: true,
  }));
  return { ...edit, changes };
}

type Saved = {
  readonly sent: Values;
  /** The form's values when "Save" was pressed. Later changes are still unsaved. */
  readonly shown: Values;
};

export const afterSave = (edit: FormEdit, { sent, shown }: Saved): FormEdit => ({
  changes: filterFields(edit.changes, (field, { value }) => value !== shown[field]),
  saving: edit.saving.filter(one => one !== sent),
});
