import { type KeyboardEvent, type ReactNode, type RefObject, useId, useRef, useState } from 'react';
import { getMediaUrl } from '#core/platform/origins.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import type { People } from '../people.ts';
import { applyEdit } from './edits.ts';
import { type Completion, findCompletion, getEdit, type Suggestion } from './suggestions.ts';
import styles from './writing.module.css';

type SuggestionListProps = {
  readonly id: string;
  readonly choices: Completion['choices'];
  readonly active: number;
  onPoint(index: number): void;
  onPick(suggestion: Suggestion): void;
};

/** The id of a suggestion. The text field uses it to tell screen readers which one is active. */
const choiceId = (listId: string, index: number): string => `${listId}-${index}`;

function SuggestionList({ id, choices, active, onPoint, onPick }: SuggestionListProps) {
  const head = choices[0]?.kind === 'command' ? 'Commands · Quorvel DJ' : 'Members';
  return (
    <div className={`float scroll ${styles.choices}`}>
      <b id={`${id}-head`}>{head}</b>
      <div id={id} role="listbox" aria-labelledby={`${id}-head`}>
        {choices.map((choice, index) => (
          // biome-ignore lint/a11y/useKeyWithClickEvents: the text field keeps the focus and handles the keys
          <div
            key={choice.id}
            id={choiceId(id, index)}
            role="option"
            tabIndex={-1}
            aria-selected={index === active}
            onPointerMove={() => index !== active && onPoint(index)}
            onMouseDown={event => event.preventDefault()}
            onClick={() => onPick(choice)}
          >
            <Choice {...choice} />
          </div>
        ))}
      </div>
    </div>
  );
}

function Choice(choice: Suggestion) {
  if (choice.kind === 'command') {
    return (
      <>
        {choice.usage} <small>{choice.description}</small>
      </>
    );
  }
  const { displayName, userName, avatarUrl, accentColor } = choice.person;
  const isEveryone = choice.id === 'everyone';
  return (
    <>
      {isEveryone ? (
        <span className={styles.sign}>@</span>
      ) : (
        <Avatar name={displayName} src={avatarUrl && getMediaUrl(avatarUrl)} color={accentColor} size={24} />
      )}
      {displayName}
      {!isEveryone && <small>@{userName}</small>}
    </>
  );
}

const STEPS: Partial<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

/** Suggests members and commands while the user types. `people` is null where there are no mentions. */
export function useCompletion(fieldRef: RefObject<HTMLTextAreaElement | null>, people: People | null) {
  const listId = useId();
  const [completion, setCompletion] = useState<Completion | null>(null);
  /** Length of the text when the suggestions were made. */
  const length = useRef(0);
  const [active, setActive] = useState(0);
  const choices = completion?.choices ?? [];

  const close = () => setCompletion(null);
  const pick = (suggestion: Suggestion | undefined) => {
    const field = fieldRef.current;
    if (field && completion && suggestion) {
      // Adjust the positions, because a failed text may have been put before the typed text in the meantime.
      const added = field.value.length - length.current;
      const { from, to } = completion;
      applyEdit(field, getEdit({ ...completion, from: from + added, to: to + added }, suggestion));
    }
    close();
  };

  const list: ReactNode = completion && (
    <SuggestionList id={listId} choices={choices} active={active} onPoint={setActive} onPick={pick} />
  );
  return {
    close,
    list,
    /** Call this after every change of the text or the caret. */
    update({ value, selectionStart }: HTMLTextAreaElement): void {
      length.current = value.length;
      setCompletion(people && findCompletion(value, selectionStart, people.values()));
      setActive(0);
    },
    /** Returns true if the key was handled. */
    onKeyDown({ key }: KeyboardEvent): boolean {
      if (!completion) return false;
      if (key === 'Enter' && completion.isWritten) {
        close();
        return false;
      }
      const step = STEPS[key];
      if (step) setActive((active + step + choices.length) % choices.length);
      else if (key === 'Enter' || key === 'Tab') pick(choices[active]);
      else if (key === 'Escape') close();
      else return false;
      return true;
    },
    aria: {
      'aria-autocomplete': 'list',
      'aria-controls': completion ? listId : undefined,
      'aria-activedescendant': completion ? choiceId(listId, active) : undefined,
    } as const,
  };
}
