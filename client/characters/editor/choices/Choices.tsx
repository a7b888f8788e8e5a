import { Fragment, type ReactNode } from 'react';
import { classes } from '#ui/classes.ts';
import { walkRadios } from '#ui/controls/walkRadios.ts';
import styles from './choices.module.css';

type Choice = {
  readonly text: ReactNode;
  /** Where the text alone says too little. */
  readonly name?: string;
  /** The same as the chosen one, under another name. */
  readonly isChosen?: boolean;
  /** A control of its own that lies on the choice. */
  readonly beside?: ReactNode;
};

const KINDS = {
  chips: { group: styles.chips, choice: 'chip' },
  /** A few words each, in one line. */
  bar: { group: 'segmented', choice: undefined },
  cards: { group: styles.cards, choice: styles.card },
  places: { group: styles.places, choice: styles.place },
};

export type ChoicesProps = {
  /** What is being chosen. */
  label: string;
  choices: readonly (Choice | string)[];
  /** Its position; -1 for none of them. */
  chosen: number;
  onChoose(index: number): void;
  /** Called with what the mouse or the keyboard comes to, and with null when it leaves. */
  onPoint?(index: number | null): void;
  kind?: keyof typeof KINDS;
  className?: string;
  /** What follows the choices. */
  children?: ReactNode;
};

/** One of several. */
export function Choices(props: ChoicesProps) {
  const { label, choices, chosen, onChoose, onPoint, kind = 'chips', className, children } = props;
  const { group, choice: each } = KINDS[kind];
  const tabStop = Math.max(chosen, 0);
  const radio = ({ text, name, isChosen }: Choice, index: number) => (
    // biome-ignore lint/a11y/useSemanticElements: a native radio cannot hold a picture
    <button
      type="button"
      role="radio"
      className={each}
      aria-checked={isChosen || index === chosen}
      aria-label={name}
      data-tip={name}
      tabIndex={index === tabStop ? 0 : -1}
      onClick={() => onChoose(index)}
      // A finger does not point before it presses, and may only want to scroll.
      onPointerEnter={event => event.pointerType !== 'touch' && onPoint?.(index)}
      onPointerLeave={() => onPoint?.(null)}
      onFocus={() => onPoint?.(index)}
      onBlur={() => onPoint?.(null)}
    >
      {text}
    </button>
  );
  return (
    // The arrow keys only look around, since the stage shows what they come to; a press chooses.
    <div role="radiogroup" aria-label={label} className={classes(group, className)} onKeyDown={walkRadios}>
      {choices.map((given, index) => {
        const choice = typeof given === 'string' ? { text: given } : given;
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: a choice is its position
          <Fragment key={index}>
            {choice.beside ? (
              <span className={styles.slot}>
                {radio(choice, index)}
                {choice.beside}
              </span>
            ) : (
              radio(choice, index)
            )}
          </Fragment>
        );
      })}
      {children}
    </div>
  );
}
