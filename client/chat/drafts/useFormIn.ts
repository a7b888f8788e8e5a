import { useEffect } from 'react';
import type { ChatRef } from '#core/messages/conversation.ts';
import { discardForm, getTypedValues } from '#parts/forms/forms.ts';
import { changeDraft, openDraft } from './drafts.ts';

/**
 * Registers a form with the draft of its conversation, so that its text can still be copied after the conversation was
 * deleted. `key` is the form's key. `getTexts` returns what was typed, not what was selected.
 */
export function useFormIn<Fields extends object>(
  { kind, id }: ChatRef,
  key: string,
  getTexts: (fields: Partial<Fields>) => readonly (string | undefined)[],
): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: `getTexts` always reads the same fields
  useEffect(() => {
    const read = () => getTexts(getTypedValues<Fields>(key)).filter(Boolean).join('\n');
    openDraft({ kind, id });
    changeDraft(id, draft => ({
      ...draft,
      forms: { ...draft.forms, [key]: { read, discard: () => discardForm(key) } },
    }));
  }, [kind, id, key]);
}
