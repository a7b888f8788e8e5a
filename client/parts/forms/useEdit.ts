import { useLayoutEffect, useRef, useState } from 'react';
import { changedFields } from '#core/changedFields.ts';
import { newWriting, type Writing } from '#core/requests/makeOnce.ts';

/** What was typed into a form, while that is not on screen. */
type KeptEdit<Fields> = { touched: Partial<Fields>; written: Writing };

const unwritten = () => ({ touched: {}, written: newWriting() });

/**
 * For every form that can close: what was typed is there at the next opening, whether the user was led elsewhere, went
 * back, or pressed Escape or beside the dialog. Only what is saved, or given up by "Cancel", is `reset`. Never for passwords
 * and codes. Gives the place for each form of this kind, by a key of its own. The page ends with its user, and these with it.
 */
export function keptEdits<Fields extends object>(): (key: string) => KeptEdit<Fields> {
  const edits = new Map<string, KeptEdit<Fields>>();
  return key => {
    const edit = edits.get(key) ?? unwritten();
    edits.set(key, edit);
    return edit;
  };
}

/**
 * A form over a record that others change too. It shows what is stored now, with what was touched here laid over it, and
 * only that is saved: what somebody else decides meanwhile never goes back.
 */
export function useEdit<Fields extends object>(stored: Fields, kept?: KeptEdit<Fields>) {
  const [current, setCurrent] = useState<KeptEdit<Fields>>(() => ({ ...(kept ?? unwritten()) }));
  const { touched, written } = current;
  // At once: a later effect would undo a reset.
  useLayoutEffect(() => {
    if (kept) Object.assign(kept, current);
  }, [kept, current]);
  const saving = useRef(0);
  const changes = changedFields(touched, stored);
  const fields: Fields = { ...stored, ...touched };
  return {
    fields,
    changes,
    /** Another one after every edit and every success, and the same one at the next opening. */
    written,
    isDirty: Object.keys(changes).length > 0,
    edit(change: Partial<Fields>) {
      // What is put back as it is stored is untouched, unless something else is being saved just now.
      const news = saving.current > 0 ? change : changedFields(change, stored);
      setCurrent(before => {
        const others = Object.entries(before.touched).filter(([field]) => !(field in change));
        const next = { ...Object.fromEntries(others), ...news } as Partial<Fields>;
        return { touched: next, written: newWriting() };
      });
    },
    reset() {
      const nothing = unwritten();
      setCurrent(nothing);
      // The form may be gone already.
      if (kept) Object.assign(kept, nothing);
    },
    /**
     * `send` finishes once the record stored now has been loaded again. What is edited meanwhile waits for the next time,
     * and so does everything after a failure.
     */
    async save(send: (changes: Partial<Fields>) => Promise<unknown>): Promise<void> {
      saving.current += 1;
      try {
        await send(changes);
        const left = (now: KeptEdit<Fields>) => ({
          touched: changedFields(now.touched, fields),
          written: now.written === written ? newWriting() : now.written,
        });
        setCurrent(left);
        // The form may be gone already.
        if (kept) Object.assign(kept, left(kept));
      } finally {
        saving.current -= 1;
      }
    },
  };
}
