import { once } from '#core/async.ts';
import { createSubmission, type Submission } from '#core/requests/makeOnce.ts';
import { useAuth } from '#core/session/auth.ts';
import { saveOnPageEnd } from '#core/session/saveOnPageEnd.ts';
import { consumeSaved, parseStored } from '#core/storage/storage.ts';
import {
  anyText,
  type Check,
  flag,
  listOfValid,
  mapOfValid,
  number,
  record,
  validOr,
} from '#rules/checks.ts';
import {
  afterClose,
  type Change,
  type FormEdit,
  getChangedValues,
  type KeptFields,
  noEdit,
  type Values,
} from './formEdit.ts';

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
  /** When the form was last open, or being saved. */
  usedAt: number;
};

const forms = new Map<string, Form>();

/** Returns the form with this key, with its unsaved changes from an earlier opening. Creates it if there is none. */
export function getForm(key: string, start: Partial<Form>): Form {
  const known = forms.get(key);
  if (known) return known;
  const empty = { edit: noEdit(), record: {}, kept: 'all', uploads: 0, usedAt: Date.now() } as const;
  const form = { ...empty, views: new Set<() => void>(), ...start };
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
  return { ...edit.outdated, ...getChangedValues(edit) } as Partial<Fields>;
}

const KEY = 'quorvel:forms';

const anything: Check<unknown> = value => value;
const submission = record<Submission>({ unconfirmed: mapOfValid(listOfValid(anything)) });

/** The names in this format must never change, because after an update, a newer version reads the saved forms. */
const savedForms = record({
  /** The user's id, followed by other text if an earlier version of the app saved the forms. */
  owner: anyText,
  forms: mapOfValid(
    record<Pick<Form, 'edit' | 'usedAt'>>({
      edit: record<FormEdit>({
        changes: mapOfValid(
          record<Change>({ value: anything, original: anything, isFromEarlierOpening: flag }),
        ),
        outdated: mapOfValid(anything),
        saving: () => [],
        written: value => validOr(submission, value, createSubmission()),
      }),
      usedAt: number,
    }),
  ),
});

/**
 * Restores the forms of the previous page, and saves them for the next one: after a reload, or when a phone closes a page in the
 * background. Returns a function to call after each change.
 */
export const persistForms = once(() => {
  const owner = `${useAuth.getState().user?.id}`;
  const saved = validOr(savedForms, parseStored(consumeSaved(KEY)), null);
  if (saved?.owner.split(' ')[0] === owner)
    for (const [key, form] of Object.entries(saved.forms)) getForm(key, form);

  const withoutFiles = (_: string, value: unknown) => (value instanceof Blob ? undefined : value);
  const write = () => {
    const all = [...forms].map(([key, { edit, kept, views, usedAt }]) => [
      key,
      { edit: afterClose({ ...edit, saving: [] }, kept), usedAt: views.size > 0 ? Date.now() : usedAt },
    ]);
    return JSON.stringify({ owner, forms: Object.fromEntries(all) }, withoutFiles);
  };
  return saveOnPageEnd(KEY, write).onChange;
});
