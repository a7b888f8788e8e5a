import { useLayoutEffect, useReducer } from 'react';
import { getChangedFields } from '#core/records/changedFields.ts';
import {
  afterChange,
  afterClose,
  afterRecordChange,
  afterSave,
  type FormEdit,
  getChangedValues,
  type Values,
} from './formEdit.ts';
import { discardForm, getForm, renderForm } from './forms.ts';

/**
 * A form for a record that other people can change, too. It shows the current record with the user's changes on top, and
 * saves only those changes. So it never undoes what someone else has saved in the meantime. `key` identifies the form.
 *
 * `kept` are the fields that stay changed when the form closes: 'all' for something new, and long texts of an existing record.
 * Names, switches and choices aren't worth it, and passwords and codes must not be kept. If someone else changes a kept field
 * while the form is closed, the field shows the new text.
 */
export function useEdit<Fields extends object>(
  key: string,
  record: Fields,
  kept: 'all' | readonly (keyof Fields)[] = [],
) {
  const values = record as Values;
  const form = getForm(key, { record: values, kept });
  const isNew = kept === 'all';
  const { edit: before } = form;
  const edit = isNew ? before : afterRecordChange(before, values);
  const shown = { ...values, ...getChangedValues(edit) };
  const changes = getChangedFields(getChangedValues(edit), values) as Partial<Fields>;

  const [, render] = useReducer(() => ({}), {});
  useLayoutEffect(() => {
    form.views.add(render);
    return () => {
      form.views.delete(render);
      if (form.views.size === 0) form.edit = afterClose(form.edit, form.kept);
    };
  }, [form]);
  useLayoutEffect(() => {
    Object.assign(form, { record: values, kept });
    if (form.edit === before) form.edit = edit;
    // Render again, because the form was changed during this render.
    else render();
  });

  function update(next: Partial<FormEdit>): void {
    const all = { ...form.edit, ...next };
    // After the form has closed, only the kept fields can change.
    form.edit = form.views.size > 0 ? all : afterClose(all, form.kept);
    renderForm(form);
  }
  /** The latest values: an upload may call `edit` long after this render. */
  const getLatest = () => ({ ...form.record, ...getChangedValues(form.edit) });

  return {
    fields: shown as Fields,
    changes,
    isDirty: Object.keys(changes).length > 0,
    edit(change: Partial<Fields> | ((fields: Fields) => Partial<Fields>)): void {
      // A picture for an existing record is dropped if the form closes before the upload has finished.
      if (!isNew && !form.views.has(render)) return;
      const changed: Partial<Fields> = typeof change === 'function' ? change(getLatest() as Fields) : change;
      // A new item keeps its suggested values as well, because they may be different at the next opening.
      update(afterChange(form.edit, isNew ? { ...getLatest(), ...changed } : { ...changed }, form.record));
    },
    reset: () => discardForm(key),
    /** True while a new item can't be created yet, because files are still being uploaded, even from an earlier opening. */
    isUploading: isNew && form.uploads > 0,
    /**
     * Runs an upload. `isUploading` is true until `send` has finished. The caller puts the result
     * into the form with `edit`.
     */
    async upload<Result>(send: () => Promise<Result>): Promise<Result> {
      const count = (more: number) => {
        form.uploads += more;
        renderForm(form);
      };
      count(1);
      return send().finally(() => count(-1));
    },
    /** True while a new item is being created. Changes made now would end up in the next item. */
    isBeingMade: isNew && edit.saving.length > 0,
    /**
     * Saves the changes. `send` must resolve only after the record has been loaded again. Changes made in the
     * meantime stay unsaved. If `send` fails, all changes stay unsaved. If the form is closed and opened again, it
     * shows the values being saved.
     */
    async save<Result>(send: (changes: Partial<Fields>) => Promise<Result>): Promise<Result> {
      const sent: Values = { ...changes };
      const started = isNew ? afterChange(form.edit, getLatest(), form.record) : form.edit;
      update({ changes: started.changes, saving: [...form.edit.saving, sent] });
      try {
        const result = await send(changes);
        update(afterSave(form.edit, { sent, shown }));
        return result;
      } catch (failure) {
        update({ saving: form.edit.saving.filter(one => one !== sent) });
        throw failure;
      }
    },
  };
}
