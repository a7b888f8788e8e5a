import { Fragment, type ReactNode } from 'react';
import { moveRadioFocus } from '#ui/controls/moveRadioFocus.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import styles from './choices.module.css';

type Choice = {
  readonly text: ReactNode;
  /** Accessible name, if the text alone isn't clear enough. */
  readonly name?: string;
  /** True if this choice has the same effect as the chosen one, under another name. */
  readonly isChosen?: boolean;
  /** A separate control on top of the choice. */
  readonly beside?: ReactNode;
};

const KINDS = {
  chips: { group: styles.chips, choice: 'chip' },
  /** For choices of a few words, all on one line. */
  bar: { group: 'segmented', choice: undefined },
  cards: { group: styles.cards, choice: styles.card },
  places: { group: styles.places, choice: styles.place },
};

export type ChoicesProps = {
  label: string;
  choices: readonly (Choice | string)[];
  /** Index of the current choice, or -1 for none. */
  chosen: number;
  onChoose(index: number): void;
  /** Called with the index of the hovered or focused choice, or with null when there is none. */
  onPoint?(index: number | null): void;
  kind?: keyof typeof KINDS;
  className?: string;
  children?: ReactNode;
};

/** A radio group that looks like chips, cards or a bar. */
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
      // A finger can't hover, and the user may only want to scroll.
      onPointerEnter={event => event.pointerType !== 'touch' && onPoint?.(index)}
      onPointerLeave={() => onPoint?.(null)}
      onFocus={() => onPoint?.(index)}
      onBlur={() => onPoint?.(null)}
    >
      {text}
    </button>
  );
  return (
    // Arrow keys only move the focus, so that the stage can show a choice before the user makes it.
    <div
      role="radiogroup"
      aria-label={label}
      className={joinClasses(group, className)}
      onKeyDown={moveRadioFocus}
    >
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
