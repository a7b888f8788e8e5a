import { type FormEdit, getChangedValues, type KeptFields, noEdit, type Values } from './formEdit.ts';

/** A form, open or closed: saves and uploads may finish after it has closed. */
export type Form = {
  edit: FormEdit;
  /** The record as it was last shown. */
  record: Values;
  kept: KeptFields;
  /** Functions that render the form again, one for each place that shows it. Empty while the form is closed. */
  readonly views: Set<() => void>;
  /** Number of uploads in progress. */
  uploads: number;
};

const forms = new Map<string, Form>();

/** Returns the form with this key, with its unsaved changes from an earlier opening. Creates it if there is none. */
export function getForm(key: string, start: Pick<Form, 'record' | 'kept'>): Form {
  const known = forms.get(key);
  if (known) return known;
  const form = { ...start, edit: noEdit(), views: new Set<() => void>(), uploads: 0 };
  forms.set(key, form);
  return form;
}

export function renderForm({ views }: Pick<Form, 'views'>): void {
  for (const render of views) render();
}

/** Discards a form's changes. Saves and uploads that finish later do not change the next form with this key. */
export function discardForm(key: string): void {
  const form = forms.get(key);
  forms.delete(key);
  if (form) renderForm(form);
}

/** Returns the unsaved values of a form, even if it is closed. */
export function getTypedValues<Fields extends object>(key: string): Partial<Fields> {
  const { edit = noEdit() } = forms.get(key) ?? {};
  // This cast is safe because each key belongs to one form, whose values have this type.
  return getChangedValues(edit) as Partial<Fields>;
}
