import { createContext, useContext } from 'react';
import type { EmoteId } from '#contract/loungeHub.ts';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { DEFAULT_APPEARANCE } from '#rules/appearance/normalize.ts';
import type { CharacterPose } from '../../body/characterBody.ts';
import type { EditorStore } from './editorStore.ts';
import type { PictureQueue } from './pictureQueue.ts';

/** Context value for the pages of the editor. */
type Editor = {
  readonly store: EditorStore;
  /** Draws the pictures on cards. Null while there is no stage to draw them on. */
  readonly pictures: PictureQueue | null;
  /** Keeps the character on the stage in this pose. */
  showPose(pose: CharacterPose): void;
  playEmote(id: EmoteId): void;
};

export const EditorContext = createContext<Editor | null>(null);

export function useEditor(): Editor {
  const editor = useContext(EditorContext);
  if (!editor) throw new Error('Only parts of the character editor can use it.');
  return editor;
}

export const useEditedAppearance = (): CharacterAppearance =>
  useEditor().store.useEditorState(state => state.history?.appearance) ?? DEFAULT_APPEARANCE;
