/*
 * Shows the choices of body and outfit that fit the edited family, with a separate layout for
 * classic, studio and the two stylized families. Classic and studio characters are put together
 * from four parts, each stored as a position in a list, while stylized ones have a single `look`.
 * Each choice is turned into a partial appearance by `changeTo`, and the chosen card is read back
 * from the edited appearance, so the components here keep no state of their own.
 */
import { CLASSIC_OUTFITS, STUDIO_STYLES, STYLIZED_LOOKS } from '#rules/appearance/bodies.ts';
import { AppearanceCards, AppearanceChoices } from '../choices/AppearanceChoices.tsx';
import { useEditedAppearance } from '../editing/editorContext.ts';
import { Row, Section } from './rows.tsx';

/**
 * The order must match the labels that are passed to `BodyChoice`, since a position in the labels
 * is used as a position here: choosing 'Feminine' gives index 1 and so 'feminine'.
 */
const BODIES = ['masculine', 'feminine'] as const;

/**
 * The first entry of each pair is the field of the appearance that the row reads and changes. All
 * four rows list the same outfits, so a number means the same outfit in each of them.
 */
const CLASSIC_PARTS = [
  ['head', 'Hair & face'],
  ['top', 'Top'],
  ['bottom', 'Bottoms'],
  ['shoes', 'Shoes'],
] as const;

/**
 * Here the first entry also selects the list in `STUDIO_STYLES`, so each part has its own choices,
 * unlike the classic parts.
 */
const STUDIO_PARTS = [
  ['head', 'Hairstyle'],
  ['top', 'Shirt & jacket'],
  ['bottom', 'Pants & skirt'],
  ['shoes', 'Footwear'],
] as const;

/**
 * After the two checks, TypeScript has narrowed `family` to 'cute' or 'anime', which is what
 * `StylizedLook` accepts.
 */
export function FamilyPage() {
  const { family } = useEditedAppearance();
  if (family === 'studio') return <StudioLook />;
  return family === 'classic' ? <ClassicLook /> : <StylizedLook family={family} />;
}

function BodyChoice({ label, choices }: { label: string; choices: readonly string[] }) {
  return (
    <Section title={label}>
      <AppearanceChoices
        kind="bar"
        triesOn
        label={label}
        choices={choices}
        chosen={BODIES.indexOf(useEditedAppearance().body)}
        changeTo={index => ({ body: BODIES[index] })}
      />
    </Section>
  );
}

function ClassicLook() {
  const appearance = useEditedAppearance();
  const { head, top, bottom, shoes } = appearance;
  const outfits = CLASSIC_OUTFITS[appearance.body];
  // A complete outfit is not stored as such but recognised by four equal numbers. With 2 for all
  // parts, card 2 is marked; if the shoes then change to 1, `chosen` becomes -1 and no card
  // matches.
  const isWhole = top === head && bottom === head && shoes === head;
  return (
    <>
      <BodyChoice label="Body" choices={['Masculine', 'Feminine']} />
      <Section title="Complete outfits">
        <AppearanceCards
          label="Complete outfits"
          columns={3}
          choices={outfits.map(({ label }) => ({ label: `${label} outfit` }))}
          chosen={isWhole ? head : -1}
          changeTo={index => ({ head: index, top: index, bottom: index, shoes: index })}
        />
      </Section>
      <Section title="Mix & match">
        {CLASSIC_PARTS.map(([part, name]) => (
          <Row key={part} name={name}>
            <AppearanceChoices
              kind="bar"
              triesOn
              label={name}
              choices={outfits.map(({ label }) => label)}
              chosen={appearance[part]}
              changeTo={index => ({ [part]: index })}
            />
          </Row>
        ))}
      </Section>
    </>
  );
}

function StudioLook() {
  const appearance = useEditedAppearance();
  return (
    <>
      <BodyChoice label="Anime base" choices={['Masculine anime', 'Feminine anime']} />
      {STUDIO_PARTS.map(([part, name]) => (
        <Section key={part} title={name}>
          <AppearanceCards
            label={name}
            columns={part === 'head' ? 4 : 3}
            portraits={part === 'head'}
            choices={STUDIO_STYLES[part].map(label => ({ label }))}
            chosen={appearance[part]}
            changeTo={index => ({ [part]: index })}
          />
        </Section>
      ))}
      <p className="hint">
        Adult-proportioned anime bases. Mix outfits, then use Colours and Body shape to make it yours.
      </p>
    </>
  );
}

const StylizedLook = ({ family }: { family: 'cute' | 'anime' }) => (
  <>
    <AppearanceCards
      label="Look"
      columns={4}
      portraits
      choices={STYLIZED_LOOKS[family].map(({ label }) => ({ label }))}
      chosen={useEditedAppearance().look}
      changeTo={index => ({ look: index })}
    />
    <p className="hint">
      These figures were modelled and painted for Quorvel. Colours are part of the artwork.
    </p>
  </>
);
