import { Bookmark, BookmarkX } from 'lucide-react';
import { useEffect } from 'react';
import { MenuItem } from '#ui/layers/Menu.tsx';
import { useSavedMessages } from './savedMessages.ts';

/** In a message's menu: keeps the message among the saved ones, or lets go of it. */
export function SaveMenuItem({ messageId }: { readonly messageId: number }) {
  const { load, toggle } = useSavedMessages.getState();
  useEffect(() => void load(), [load]);
  const isSaved = useSavedMessages(({ ids }) => ids.has(messageId));
  return (
    <MenuItem icon={isSaved ? <BookmarkX /> : <Bookmark />} onClick={() => void toggle(messageId)}>
      {isSaved ? 'Unsave message' : 'Save message'}
    </MenuItem>
  );
}
