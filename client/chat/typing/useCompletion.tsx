/*
 * Keeps the suggestions for a text field and handles the keys that move through them. The owner
 * calls look after each change, which works out the completion anew, and passes key presses to
 * onKeyDown. Picking by key or pointer edits the field and closes the list. The field keeps the
 * focus, so the aria attributes tell it which choice is active.
 */
import { type KeyboardEvent, type ReactNode, type RefObject, useId, useState } from 'react';
import type { People } from '../people.ts';
import { applyEdit } from './applyEdit.ts';
import { choiceId, SuggestionList } from './SuggestionList.tsx';
import { type Completion, completionAt, editFor, type Suggestion } from './suggestions.ts';

const STEPS: Partial<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

/** Offers members and commands while they are being typed. */
export function useCompletion(fieldRef: RefObject<HTMLTextAreaElement | null>, people: People) {
  const listId = useId();
  const [completion, setCompletion] = useState<Completion | null>(null);
  const [active, setActive] = useState(0);
  const choices = completion?.choices ?? [];

  const close = () => setCompletion(null);
  const pick = (suggestion: Suggestion | undefined) => {
    // The field may be gone or the index may have no choice. The list closes in either case.
    if (fieldRef.current && completion && suggestion) {
      applyEdit(fieldRef.current, editFor(completion, suggestion));
    }
    close();
  };

  const list: ReactNode = completion && (
    <SuggestionList id={listId} choices={choices} active={active} onPoint={setActive} onPick={pick} />
  );
  return {
    close,
    list,
    /** Called after every change of the text or the caret. */
    look({ value, selectionStart }: HTMLTextAreaElement): void {
      setCompletion(completionAt(value, selectionStart, people.values()));
      // The new choices may be fewer or in another order, so the old position means nothing.
      setActive(0);
    },
    /** Gives whether the key was meant for the list. */
    onKeyDown({ key }: KeyboardEvent): boolean {
      if (!completion) return false;
      const step = STEPS[key];
      // Adding the length keeps the number from going negative: with 3 choices, going up from 0
      // gives (0 - 1 + 3) % 3 = 2, the last one. The length is not 0 while a completion exists.
      if (step) setActive((active + step + choices.length) % choices.length);
      else if (key === 'Enter' || key === 'Tab') pick(choices[active]);
      else if (key === 'Escape') close();
      else return false;
      // The key's default action is not stopped here. The caller learns from this answer that the
      // key has been used.
      return true;
    },
    aria: {
      'aria-autocomplete': 'list',
      'aria-controls': completion ? listId : undefined,
      'aria-activedescendant': completion ? choiceId(listId, active) : undefined,
    } as const,
  };
}
