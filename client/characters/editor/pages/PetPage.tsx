/*
 * Lets the user choose a pet, its colour and its name. The pet is stored as a position in `PETS`,
 * where 0 means no pet and hides the colour and name. The pictures are requested with the current
 * pet colour, so a new colour affects the cards of all pets and not just the chosen one.
 */
import { Ban, PawPrint } from 'lucide-react';
import { useState } from 'react';
import { DEFAULT_PET_COLOR, PETS, REALISTIC_PETS } from '#rules/appearance/extras.ts';
import { sanitizePetName } from '#rules/appearance/values.ts';
import { Chip } from '#ui/controls/Chip.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { AppearanceChoices } from '../choices/AppearanceChoices.tsx';
import styles from '../choices/choices.module.css';
import { Thumbnail } from '../choices/Thumbnail.tsx';
import { useEditedAppearance, useEditor } from '../editing/editorContext.ts';
import { getPetPicture } from '../editing/pictureQueue.ts';
import { PET_COLORS } from './colors.ts';
import { Row, SwatchPicker } from './rows.tsx';

export function PetPage() {
  const { store } = useEditor();
  const { pet, petColor } = useEditedAppearance();
  // Pets in this set can show their natural coat, which is stored as `DEFAULT_PET_COLOR`. For them
  // that value is passed as `unset`, so no swatch is marked while the coat is natural, and the
  // chip next to the name brings it back.
  const hasCoat = REALISTIC_PETS.has(pet);
  return (
    <>
      <AppearanceChoices
        label="Pet"
        kind="cards"
        className={styles.by3}
        choices={PETS.map((name, index) => ({
          text: (
            <>
              {index === 0 ? (
                <span className={styles.picture}>
                  <Ban />
                </span>
              ) : (
                <Thumbnail picture={getPetPicture(index, petColor)} icon={PawPrint} />
              )}
              <b>{name}</b>
            </>
          ),
        }))}
        chosen={pet}
        changeTo={index => ({ pet: index })}
      />
      {pet > 0 && (
        <section>
          <Row
            name="Colour"
            above={
              hasCoat && (
                <Chip
                  aria-pressed={petColor === DEFAULT_PET_COLOR}
                  onClick={() => store.change({ petColor: DEFAULT_PET_COLOR })}
                >
                  Natural coat
                </Chip>
              )
            }
          >
            <SwatchPicker
              label="pet colour"
              field="petColor"
              unset={hasCoat ? DEFAULT_PET_COLOR : undefined}
              colors={hasCoat ? PET_COLORS.realistic : PET_COLORS.built}
            />
          </Row>
          <PetName />
        </section>
      )}
      <p className="hint">Your pet explores inside the preview platform and follows you around rooms.</p>
    </>
  );
}

/**
 * The field shows the typed text as long as it amounts to the saved name, and the saved name
 * otherwise. After typing "Mo " the saved name is "Mo", yet the space stays visible so that a
 * second word can follow. If the name changes in another way, such as by undoing, the typed text
 * no longer matches and the saved name takes over.
 */
function PetName() {
  const { store } = useEditor();
  const { petName } = useEditedAppearance();
  // Saved names never end in a space. The text in the field may, while the user is typing a second word.
  const [typed, setTyped] = useState('');
  return (
    <Row name="Name">
      <Field
        size="small"
        aria-label="Name"
        placeholder="Name your pet"
        maxLength={20}
        value={sanitizePetName(typed) === petName ? typed : petName}
        onChange={event => {
          // Angle brackets are dropped before the text reaches either the field or the store.
          // Passing true below lets the keystrokes be undone together.
          const name = event.target.value.replace(/[<>]/g, '');
          setTyped(name);
          store.change({ petName: name }, true);
        }}
        onBlur={() => setTyped('')}
      />
    </Row>
  );
}
