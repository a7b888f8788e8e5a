import { useLayoutEffect, useReducer } from 'react';
import { changedFields } from '#core/records/changedFields.ts';
import { newWriting } from '#core/requests/makeOnce.ts';
import {
  afterChange,
  afterClose,
  afterNews,
  afterSave,
  type FormEdit,
  type Values,
  valuesOf,
} from './formEdit.ts';
import { drawForm, forgetForm, formAt, keepForms } from './forms.ts';

/** By then, who writes the same in the form means it again. */
const MEANT_AGAIN_MS = 10 * 60_000;

/**
 * A form over a record that others change too. It shows what is stored now, with what was touched here laid over it, and
 * only that is saved: what somebody else decides meanwhile never goes back. `key` tells it from all other forms.
 *
 * Names, switches and choices that were not saved end with their form. `kept` are only words that took time: 'all' of a new
 * thing, and of a stored record its long texts. They count while the record says what they were typed over; after that they
 * are `outdated`, and only quoted. Passwords and codes are never kept.
 */
export function useEdit<Fields extends object>(
  key: string,
  record: Fields,
  kept: 'all' | readonly (keyof Fields)[] = [],
) {
  const noteChange = keepForms();
  const stored = record as Values;
  const form = formAt(key, { stored, kept });
  const isNew = kept === 'all';
  const { edit: before } = form;
  const edit = isNew ? before : afterNews(before, stored);
  const { written } = edit;
  const shown = { ...stored, ...valuesOf(edit) };
  const changes = changedFields(valuesOf(edit), stored) as Partial<Fields>;

  const [, draw] = useReducer(() => ({}), {});
  useLayoutEffect(() => {
    const isLongAgo = form.views.size === 0 && Date.now() - form.usedAt >= MEANT_AGAIN_MS;
    if (isLongAgo && form.edit.saving.length === 0) form.edit = { ...form.edit, written: newWriting() };
    form.views.add(draw);
    return () => {
      form.views.delete(draw);
      if (form.views.size > 0) return;
      form.usedAt = Date.now();
      form.edit = afterClose(form.edit, form.kept);
    };
  }, [form]);
  useLayoutEffect(() => {
    Object.assign(form, { stored, kept });
    if (form.edit === before) form.edit = edit;
    else draw();
  });

  function update(next: Partial<FormEdit>): void {
    const all = { ...form.edit, ...next };
    // After the form has closed, only the kept fields take changes.
    form.edit = form.views.size > 0 ? all : afterClose(all, form.kept);
    form.usedAt = Date.now();
    drawForm(form);
    noteChange();
  }
  /** The latest values: the caller may be an upload that began long ago. */
  const now = () => ({ ...form.stored, ...valuesOf(form.edit) });

  return {
    fields: shown as Fields,
    changes,
    isDirty: Object.keys(changes).length > 0,
    /** Words of an earlier opening over what somebody else has changed since. See `quoteOutdated`. */
    outdated: edit.outdated as Partial<Fields>,
    letGo(field: keyof Fields): void {
      const { [field]: _, ...outdated } = form.edit.outdated as Partial<Fields>;
      update({ outdated });
    },
    /** Another one after every edit and every success, and the same one at the next opening. */
    written,
    edit(change: Partial<Fields> | ((fields: Fields) => Partial<Fields>)): void {
      // A choice ended with its form, though its picture has been uploaded only now.
      if (!isNew && !form.views.has(draw)) return;
      const values: Partial<Fields> = typeof change === 'function' ? change(now() as Fields) : change;
      // A new thing is kept with all that was suggested for it at first.
      update(afterChange(form.edit, isNew ? { ...now(), ...values } : { ...values }, form.stored));
    },
    reset(): void {
      forgetForm(key);
      noteChange();
    },
    /** Of a new thing, also those of an earlier opening: until they have ended, it must not be made without them. */
    isUploading: isNew && form.uploads > 0,
    /** What is uploaded comes into the form by `edit`. */
    async upload<Result>(send: () => Promise<Result>): Promise<Result> {
      const count = (more: number) => {
        form.uploads += more;
        drawForm(form);
      };
      count(1);
      return send().finally(() => count(-1));
    },
    /** A new thing is on its way: what is added now would land in the next one. */
    isBeingMade: isNew && edit.saving.length > 0,
    /**
     * `send` finishes once the record stored now has been loaded again. What is edited meanwhile waits for the next time,
     * and so does everything after a failure. A form opened again meanwhile shows what is being saved.
     */
    async save<Result>(send: (changes: Partial<Fields>) => Promise<Result>): Promise<Result> {
      const sent: Values = { ...changes };
      const { changes: begun } = isNew ? afterChange(form.edit, now(), form.stored) : form.edit;
      update({ changes: begun, saving: [...form.edit.saving, sent] });
      try {
        const result = await send(changes);
        update(afterSave(form.edit, { sent, shown, written }));
        return result;
      } catch (failure) {
        update({ saving: form.edit.saving.filter(one => one !== sent) });
        throw failure;
      }
    },
  };
}
