/*
 * Shows the saved outfits as cards, with forms that save the current look or import one from a
 * code, and a button that copies the current code. Looks travel as code strings: the edited
 * appearance is encoded on each render, and that string is saved, copied and compared with the
 * outfits. The outfits and the text in the fields belong to the `wardrobe` prop, while an imported
 * look goes to the editor store.
 */
import { Plus, X } from 'lucide-react';
import { encodeAppearanceCode, parseAppearanceCode } from '#rules/appearance/appearanceCode.ts';
import { DEFAULT_APPEARANCE } from '#rules/appearance/normalize.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { AppearanceCards } from '../choices/AppearanceChoices.tsx';
import { useEditedAppearance, useEditor } from '../editing/editorContext.ts';
import type { Wardrobe } from './useWardrobe.ts';
import styles from './wardrobe.module.css';
import { OUTFIT_NAME_LENGTH, WARDROBE_SIZE } from './wardrobe.ts';

export function WardrobePage({ wardrobe }: { wardrobe: Wardrobe }) {
  const { store } = useEditor();
  // Outfits are matched by this string. If two outfits have the same code, `isChosen` is true for
  // both, but `chosen` is the index of the first. Without a match it is -1.
  const myCode = encodeAppearanceCode(useEditedAppearance());
  const { outfits, name, setName, codeText, setCodeText } = wardrobe;
  const isFull = outfits.length >= WARDROBE_SIZE;
  // Null while the text isn't a valid code, which disables the Import button and makes its form do
  // nothing.
  const imported = parseAppearanceCode(codeText);
  const copyCode = () => {
    // The async wrapper turns a synchronous throw into a rejection. Browsers leave
    // `navigator.clipboard` undefined on insecure pages, and the fallback below has to run then
    // too.
    const copying = (async () => navigator.clipboard.writeText(myCode))();
    copying.then(
      () => store.notify('Look code copied.'),
      // Show the code in the field, where the user can copy it by hand.
      () => setCodeText(myCode),
    );
  };
  return (
    <>
      <AppearanceCards
        label="Saved outfits"
        columns={3}
        portraits
        choices={outfits.map(outfit => ({
          label: outfit.name,
          // The same outfit can be saved under two names.
          isChosen: outfit.code === myCode,
          beside: (
            <IconButton label={`Delete ${outfit.name}`} onClick={() => wardrobe.remove(outfit)}>
              <X className="icon-small" />
            </IconButton>
          ),
        }))}
        chosen={outfits.findIndex(({ code }) => code === myCode)}
        changeTo={index => parseAppearanceCode(outfits[index]?.code ?? '') ?? DEFAULT_APPEARANCE}
      >
        {Array.from({ length: WARDROBE_SIZE - outfits.length }, (_, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike
          <span key={index} className={styles.free}>
            <Plus />
            Empty slot
          </span>
        ))}
      </AppearanceCards>
      <div className={styles.forms}>
        <form
          onSubmit={event => {
            // Otherwise the browser would submit the form itself and reload the page.
            event.preventDefault();
            wardrobe.add(myCode);
          }}
        >
          <Field
            size="small"
            className="grow"
            placeholder="Outfit name"
            aria-label="Outfit name"
            maxLength={OUTFIT_NAME_LENGTH}
            value={name}
            onChange={event => setName(event.target.value)}
          />
          <Button type="submit" disabled={isFull}>
            Save current look
          </Button>
        </form>
        <form
          onSubmit={event => {
            event.preventDefault();
            if (!imported) return;
            store.change(imported);
            setCodeText('');
            store.notify('Look imported.');
          }}
        >
          <Field
            size="small"
            className="grow"
            placeholder="Paste a look code"
            aria-label="Look code"
            spellCheck={false}
            value={codeText}
            onChange={event => setCodeText(event.target.value)}
          />
          <Button type="submit" disabled={!imported}>
            Import
          </Button>
        </form>
        <Button block onClick={copyCode}>
          Copy my code
        </Button>
      </div>
      <p className="hint">Outfits stay on this device. Look codes work anywhere.</p>
    </>
  );
}
