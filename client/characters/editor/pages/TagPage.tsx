/*
 * Lets the user choose the style, colour, flair and title of the name tag, with a picture of the
 * result on top. Each choice except the colour is stored as a position in its list. The choices
 * and the picture both read the edited appearance, so the preview follows a change without being
 * told about it.
 */
import { useMemo } from 'react';
import { TAG_EMOJIS, TAG_STYLES, TAG_TITLES } from '#rules/appearance/extras.ts';
import { renderNameTag } from '../../tags/nameTag.ts';
import { AppearanceChoices } from '../choices/AppearanceChoices.tsx';
import styles from '../choices/choices.module.css';
import { useEditedAppearance } from '../editing/editorContext.ts';
import { TAG_COLORS } from './colors.ts';
import pageStyles from './pages.module.css';
import { Row, Section, SwatchPicker } from './rows.tsx';

/**
 * The colour row is left out for style 0. Blank entries in the lists of flairs and titles stand
 * for having none, and they get a visible text here because a choice without one couldn't be
 * recognised.
 */
export function TagPage() {
  const { tagStyle, tagEmoji, title } = useEditedAppearance();
  return (
    <>
      <TagPreview />
      <Section title="Style">
        <AppearanceChoices
          label="Style"
          choices={TAG_STYLES}
          chosen={tagStyle}
          changeTo={index => ({ tagStyle: index })}
        />
        {tagStyle > 0 && (
          <Row name="Colour">
            <SwatchPicker label="tag colour" field="tagColor" colors={TAG_COLORS} />
          </Row>
        )}
      </Section>
      <Section title="Flair">
        <AppearanceChoices
          label="Flair"
          className={styles.bySix}
          choices={TAG_EMOJIS.map(emoji => (emoji ? emoji : { text: '–', name: 'No flair' }))}
          chosen={tagEmoji}
          changeTo={index => ({ tagEmoji: index })}
        />
      </Section>
      <Section title="Title">
        <AppearanceChoices
          label="Title"
          choices={TAG_TITLES.map(text => text || 'None')}
          chosen={title}
          changeTo={index => ({ title: index })}
        />
      </Section>
    </>
  );
}

function TagPreview() {
  const { tagStyle, tagColor, tagEmoji, title } = useEditedAppearance();
  // Drawing the tag and encoding it as a data URL is costly for a render, so it is repeated only
  // when one of the four fields changes. A field that is added to the tag must also be added to
  // the dependencies, or the picture would go stale.
  const tag = useMemo(() => {
    const { canvas } = renderNameTag('Your name', { tagStyle, tagColor, tagEmoji, title });
    return { url: canvas.toDataURL(), width: canvas.width, height: canvas.height };
  }, [tagStyle, tagColor, tagEmoji, title]);
  return (
    <div className={pageStyles.tag}>
      <img src={tag.url} width={tag.width} height={tag.height} alt="Name tag preview" />
    </div>
  );
}
