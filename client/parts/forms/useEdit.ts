import { useState } from 'react';
import { getChangedFields } from '#core/records/changedFields.ts';

/**
 * A form for a record that other people can change, too. It shows the current record with the user's changes on top, and
 * saves only those changes. So it never undoes what someone else has saved in the meantime. For something new, `record`
 * contains the initial values.
 */
export function useEdit<Fields extends object>(record: Fields) {
  const [edited, setEdited] = useState<Partial<Fields>>({});
  const changes = getChangedFields(edited, record);
  return {
    fields: { ...record, ...edited },
    changes,
    isDirty: Object.keys(changes).length > 0,
    edit: (change: Partial<Fields>) =>
      setEdited(before => getChangedFields({ ...before, ...change }, record)),
    reset: () => setEdited({}),
    /**
     * Saves the changes. `send` must resolve only after the record has been loaded again. If it fails, all changes stay
     * unsaved, and so do changes made in the meantime.
     */
    async save<Result>(send: (changes: Partial<Fields>) => Promise<Result>): Promise<Result> {
      const result = await send(changes);
      setEdited(now => getChangedFields(now, edited));
      return result;
    },
  };
}
