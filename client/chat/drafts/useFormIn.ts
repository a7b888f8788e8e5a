import { useEffect } from 'react';
import type { ChatRef } from '#core/messages/conversation.ts';
import { forgetForm, getTypedValues } from '#parts/forms/forms.ts';
import { changeDraft, openDraft } from './drafts.ts';

/**
 * Registers a form's text with the draft of its conversation, so that it can still be copied when the conversation is gone.
 * `key` is the form's. `textOf` gives the typed text, without choices.
 */
export function useFormIn<Fields extends object>(
  { kind, id }: ChatRef,
  key: string,
  textOf: (fields: Partial<Fields>) => readonly (string | undefined)[],
): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: it reads the same words in the same way each time
  useEffect(() => {
    const read = () => textOf(getTypedValues<Fields>(key)).filter(Boolean).join('\n');
    openDraft({ kind, id });
    changeDraft(id, draft => ({
      ...draft,
      forms: { ...draft.forms, [key]: { read, forget: () => forgetForm(key) } },
    }));
  }, [kind, id, key]);
}
