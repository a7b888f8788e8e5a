import { useEffect } from 'react';
import type { ChatRef } from '#core/messages/conversation.ts';
import { writtenInForm } from '#parts/forms/useEdit.ts';
import { changeDraft, openDraft } from './drafts.ts';

/**
 * Keeps the words of a form with all else that is written for its conversation, where they can be had when that is gone.
 * `key` is the form's. `textOf` gives what took time, without the choices.
 */
export function useFormIn<Fields extends object>(
  { kind, id }: ChatRef,
  key: string,
  textOf: (fields: Partial<Fields>) => readonly (string | undefined)[],
): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: it reads the same words in the same way each time
  useEffect(() => {
    const read = () => textOf(writtenInForm<Fields>(key)).filter(Boolean).join('\n');
    openDraft({ kind, id });
    changeDraft(id, draft => ({ ...draft, forms: { ...draft.forms, [key]: read } }));
  }, [kind, id, key]);
}
