/*
 * Offers the four families of characters as cards. Positions in `FAMILY_CARDS` are used just for
 * display and are translated to a family before anything is stored, so the cards can be reordered
 * freely.
 */
import type { CharacterFamily } from '#contract/people/character.ts';
import { AppearanceCards } from '../choices/AppearanceChoices.tsx';
import { useEditedAppearance } from '../editing/editorContext.ts';

const FAMILY_CARDS: readonly { family: CharacterFamily; label: string; note: string }[] = [
  { family: 'classic', label: 'Classic', note: 'Mix parts & colours' },
  { family: 'anime', label: 'Stylish', note: 'Anime-inspired & more' },
  { family: 'cute', label: 'Cute', note: 'Chibi kids & animals' },
  { family: 'studio', label: 'Anime', note: 'Hair, clothes & body shape' },
];

/** Lets the user choose a family of characters. `onDressing` opens the page for dressing a character of that family. */
export function StylePage({ onDressing }: { onDressing(): void }) {
  const { family: current, look } = useEditedAppearance();
  const familyAt = (index: number) => FAMILY_CARDS[index]?.family ?? 'classic';
  return (
    <AppearanceCards
      label="Character style"
      columns={2}
      choices={FAMILY_CARDS}
      chosen={FAMILY_CARDS.findIndex(({ family }) => family === current)}
      changeTo={index => {
        // `look` is a position in the list of one family, so it can't be carried over to another.
        // Going from cute with look 3 to anime gives look 0, while choosing cute again keeps 3.
        // Afterwards `onDressing` is called for families other than classic; a classic choice
        // leaves this page open.
        const family = familyAt(index);
        return { family, look: family === current ? look : 0 };
      }}
      onChosen={index => familyAt(index) !== 'classic' && onDressing()}
    />
  );
}
