/*
 * Keeps the outfits in React state and writes each changed list to storage at the same time;
 * storage is read only for the initial state.
 */
import { useState } from 'react';
import { addOutfit, loadWardrobe, saveWardrobe, type WardrobeOutfit } from './wardrobe.ts';

/** The saved outfits, and the text in the fields beside them. */
export function useWardrobe() {
  const [outfits, setOutfits] = useState(loadWardrobe);
  const [name, setName] = useState('');
  const [codeText, setCodeText] = useState('');
  const keep = (next: readonly WardrobeOutfit[]) => {
    setOutfits(next);
    saveWardrobe(next);
  };
  return {
    outfits,
    name,
    setName,
    codeText,
    setCodeText,
    add(code: string) {
      const next = addOutfit(outfits, name, code);
      // A full wardrobe comes back as the same array. The typed name then stays in the field.
      if (next === outfits) return;
      keep(next);
      setName('');
    },
    // Compares by identity, so an outfit with an equal name and code stays.
    remove: (outfit: WardrobeOutfit) => keep(outfits.filter(other => other !== outfit)),
  };
}

export type Wardrobe = ReturnType<typeof useWardrobe>;
