import { useState } from 'react';
import { useSavedValue } from '../editing/useSavedValue.ts';
import { addOutfit, getWardrobeKey, loadWardrobe, saveWardrobe, type WardrobeOutfit } from './wardrobe.ts';

/** The saved outfits, and the text in the fields beside them. */
export function useWardrobe() {
  const [outfits, keep] = useSavedValue(getWardrobeKey(), loadWardrobe, saveWardrobe);
  const [name, setName] = useState('');
  const [codeText, setCodeText] = useState('');
  return {
    outfits,
    name,
    setName,
    codeText,
    setCodeText,
    add(code: string) {
      const next = addOutfit(outfits, name, code);
      if (next === outfits) return;
      keep(next);
      setName('');
    },
    remove({ name, code }: WardrobeOutfit) {
      // Compare by value: if another window has saved an outfit since, all of them are new objects.
      const index = outfits.findIndex(other => other.name === name && other.code === code);
      keep(outfits.filter((_, at) => at !== index));
    },
  };
}

export type Wardrobe = ReturnType<typeof useWardrobe>;
