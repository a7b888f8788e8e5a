import { useEffect, useState } from 'react';
import { addOutfit, loadWardrobe, saveWardrobe, WARDROBE_KEY, type WardrobeOutfit } from './wardrobe.ts';

/** The saved outfits, with what is being typed beside them. */
export function useWardrobe() {
  const [outfits, setOutfits] = useState(loadWardrobe);
  const [name, setName] = useState('');
  const [codeText, setCodeText] = useState('');

  // Another window may keep one too.
  useEffect(() => {
    const follow = ({ key }: StorageEvent) => key === WARDROBE_KEY && setOutfits(loadWardrobe());
    window.addEventListener('storage', follow);
    return () => window.removeEventListener('storage', follow);
  }, []);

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
      if (next === outfits) return;
      keep(next);
      setName('');
    },
    remove: (outfit: WardrobeOutfit) => keep(outfits.filter(other => other !== outfit)),
  };
}

export type Wardrobe = ReturnType<typeof useWardrobe>;
