import { once } from '#core/async.ts';
import { APP_VERSION } from '#core/platform/appVersion.ts';
import { useAuth } from '#core/session/auth.ts';
import { keepForNextPage } from '#core/session/keepForNextPage.ts';
import { parseStored, takeLeft } from '#core/storage.ts';
import { oneOf, record, validOr } from '#rules/checks.ts';
import { afterClose, type FormEdit, type Kept, noEdit, type Values, valuesOf } from './formEdit.ts';

/** A form, open or closed: saves and uploads may finish after it has closed. */
export type Form = {
  edit: FormEdit;
  /** The record as it was last shown. */
  stored: Values;
  kept: Kept;
  /** Functions that render the form again, one for each place that shows it. */
  readonly views: Set<() => void>;
  /** Number of uploads in progress. */
  uploads: number;
  /** When it was last open, or being saved. */
  usedAt: number;
};

const forms = new Map<string, Form>();

/** Returns the form with this key, also from an earlier opening. */
export function formAt(key: string, begun: Partial<Form>): Form {
  const known = forms.get(key);
  if (known) return known;
  const nothing = { edit: noEdit(), stored: {}, kept: 'all', uploads: 0, usedAt: Date.now() } as const;
  const form = { ...nothing, views: new Set<() => void>(), ...begun };
  forms.set(key, form);
  return form;
}

export function drawForm({ views }: Pick<Form, 'views'>): void {
  for (const draw of views) draw();
}

/** Discards a form's changes. Saves and uploads that finish later do not change the next one. */
export function forgetForm(key: string): void {
  const form = forms.get(key);
  forms.delete(key);
  if (form) drawForm(form);
}

/** What is written in a form, also after it was closed. */
export function getTypedValues<Fields extends object>(key: string): Partial<Fields> {
  const { edit = noEdit() } = forms.get(key) ?? {};
  // Each form has a key of its own, so what is there has its fields.
  return { ...edit.outdated, ...valuesOf(edit) } as Partial<Fields>;
}

const KEY = 'quorvel:forms';

/**
 * What is left of forms outlasts a reload, and phones that drop a page while somebody looks something up elsewhere. Gives
 * what has to be called after each change.
 */
export const keepForms = once(() => {
  // Another version may have other fields.
  const owner = `${useAuth.getState().user?.id} ${APP_VERSION}`;
  const keptForms = record({ owner: oneOf(owner), forms: value => Object(value) });
  const left = validOr(keptForms, parseStored(takeLeft(KEY)), null);
  for (const [key, form] of Object.entries<Partial<Form>>(left?.forms ?? {})) formAt(key, form);

  const withoutFiles = (_: string, value: unknown) => (value instanceof Blob ? undefined : value);
  const write = () => {
    const all = [...forms].map(([key, { edit, kept, views, usedAt }]) => [
      key,
      { edit: afterClose({ ...edit, saving: [] }, kept), usedAt: views.size > 0 ? Date.now() : usedAt },
    ]);
    return JSON.stringify({ owner, forms: Object.fromEntries(all) }, withoutFiles);
  };
  return keepForNextPage(KEY, write).onChange;
});
