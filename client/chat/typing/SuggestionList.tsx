import { mediaUrl } from '#core/origins.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import type { Completion, Suggestion } from './suggestions.ts';
import styles from './typing.module.css';

interface SuggestionListProps {
  readonly id: string;
  readonly choices: Completion['choices'];
  readonly active: number;
  onPoint(index: number): void;
  onPick(suggestion: Suggestion): void;
}

/** The id of a choice, for the text field to name as its active one. */
export const choiceId = (listId: string, index: number): string => `${listId}-${index}`;

/** What the text can be completed to. The focus stays in the text. */
export function SuggestionList({ id, choices, active, onPoint, onPick }: SuggestionListProps) {
  const head = choices[0]?.kind === 'command' ? 'Commands · Quorvel DJ' : 'Members';
  return (
    <div className={`float scroll ${styles.choices}`}>
      <b id={`${id}-head`}>{head}</b>
      <div id={id} role="listbox" aria-labelledby={`${id}-head`}>
        {choices.map((choice, index) => (
          // biome-ignore lint/a11y/useFocusableInteractive: the text field keeps the focus and names the active choice
          <div
            key={choice.id}
            id={choiceId(id, index)}
            role="option"
            aria-selected={index === active}
            onPointerMove={() => index !== active && onPoint(index)}
            onMouseDown={event => {
              event.preventDefault();
              onPick(choice);
            }}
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
        <Avatar name={displayName} src={avatarUrl && mediaUrl(avatarUrl)} color={accentColor} size={24} />
      )}
      {displayName}
      {!isEveryone && <small>@{userName}</small>}
    </>
  );
}
