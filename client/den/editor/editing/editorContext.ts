/*
 * Passes one den editor down to the components inside it through React context, and offers hooks
 * that read the edited den and the selected piece from its store.
 */
import { createContext, useContext } from 'react';
import type { DenItem, DenLayout } from '#contract/places/denLayout.ts';
import type { DenEditor } from './editorStore.ts';

export const DenEditorContext = createContext<DenEditor | null>(null);

export function useDenEditor(): DenEditor {
  const editor = useContext(DenEditorContext);
  if (!editor) throw new Error('Only parts of the den editor can use it.');
  return editor;
}

export const useEditedDen = (): DenLayout => useDenEditor().useDenEditorState(({ history }) => history.den);

export type SelectedItem = { readonly index: number; readonly item: DenItem };

export function useSelectedItem(): SelectedItem | null {
  const { useDenEditorState } = useDenEditor();
  const index = useDenEditorState(({ selection }) => (selection?.kind === 'item' ? selection.index : -1));
  // Without a selected piece the index is -1, which finds nothing, so the hook returns null.
  const item = useDenEditorState(({ history }) => history.den.items[index]);
  return item ? { index, item } : null;
}
