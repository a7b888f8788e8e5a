import { useRef, useState } from 'react';
import { changedFields } from '#core/changedFields.ts';

/**
 * A form over a record that others change too. It shows what is stored now, with what was touched here laid over it, and
 * only that is saved: what somebody else decides meanwhile never goes back.
 */
export function useEdit<Fields extends object>(stored: Fields) {
  const [touched, setTouched] = useState<Partial<Fields>>({});
  const saving = useRef(0);
  const changes = changedFields(touched, stored);
  const fields: Fields = { ...stored, ...touched };
  return {
    fields,
    changes,
    isDirty: Object.keys(changes).length > 0,
    edit(change: Partial<Fields>) {
      // What is put back as it is stored is untouched, unless something else is being saved just now.
      const news = saving.current > 0 ? change : changedFields(change, stored);
      setTouched(before => {
        const others = Object.entries(before).filter(([field]) => !(field in change));
        return { ...Object.fromEntries(others), ...news } as Partial<Fields>;
      });
    },
    reset: () => setTouched({}),
    /**
     * `send` finishes once the record stored now has been loaded again. What is edited meanwhile waits for the next time,
     * and so does everything after a failure.
     */
    async save(send: (changes: Partial<Fields>) => Promise<unknown>): Promise<void> {
      saving.current += 1;
      try {
        await send(changes);
        setTouched(now => changedFields(now, fields));
      } finally {
        saving.current -= 1;
      }
    },
  };
}
