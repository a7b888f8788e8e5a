import type { ReactNode } from 'react';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import type { AppearanceChange } from '../editing/appearanceHistory.ts';
import { useEditedAppearance, useEditor } from '../editing/editorContext.ts';
import { getAppearancePicture } from '../editing/pictureQueue.ts';
import { Choices, type ChoicesProps } from './Choices.tsx';
import styles from './choices.module.css';
import { Thumbnail } from './Thumbnail.tsx';

type AppearanceChoicesProps = Omit<ChoicesProps, 'onChoose' | 'onPoint'> & {
  /** Returns the changed fields of the appearance for the choice at this index. */
  changeTo(index: number): AppearanceChange;
  /** Called after the appearance has changed. */
  onChosen?(index: number): void;
  /** Previews the hovered or focused choice on the stage. */
  triesOn?: boolean;
};

export function AppearanceChoices({ changeTo, onChosen, triesOn, ...rest }: AppearanceChoicesProps) {
  const { store } = useEditor();
  const tryOn = (index: number | null) => {
    const { history } = store.useEditorState.getState();
    store.tryOn(index === null ? null : normalizeAppearance({ ...history?.appearance, ...changeTo(index) }));
  };
  return (
    <Choices
      {...rest}
      onPoint={triesOn ? tryOn : undefined}
      onChoose={index => {
        store.change(changeTo(index));
        onChosen?.(index);
      }}
    />
  );
}

type AppearanceCardsProps = Omit<AppearanceChoicesProps, 'choices' | 'kind' | 'triesOn' | 'className'> & {
  choices: readonly {
    readonly label: string;
    readonly note?: string;
    readonly isChosen?: boolean;
    readonly beside?: ReactNode;
  }[];
  columns: 2 | 3 | 4;
  /** True if the pictures show only the heads. */
  portraits?: boolean;
};

/** Like `AppearanceChoices`, but as cards, each with a picture of the resulting character. */
export function AppearanceCards({ choices, columns, portraits = false, ...rest }: AppearanceCardsProps) {
  const appearance = useEditedAppearance();
  return (
    <AppearanceChoices
      {...rest}
      triesOn
      kind="cards"
      className={styles[`by${columns}`]}
      choices={choices.map(({ label, note, beside, isChosen }, index) => ({
        beside,
        ...(isChosen && { isChosen }),
        text: (
          <>
            <Thumbnail
              className={portraits ? styles.portrait : columns > 2 && styles.whole}
              picture={getAppearancePicture(
                normalizeAppearance({ ...appearance, ...rest.changeTo(index) }),
                portraits,
              )}
            />
            <b>{label}</b>
            {note && <small>{note}</small>}
          </>
        ),
      }))}
    />
  );
}
