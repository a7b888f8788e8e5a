/*
 * Shows the panel for whatever is selected, or nothing. The selection holds a kind and, for pieces
 * and walls, an index, which is looked up in the edited den at each render.
 */
import { useDenEditor, useEditedDen } from '../editing/editorContext.ts';
import { ItemInspector } from './ItemInspector.tsx';
import { LampInspector } from './LampInspector.tsx';
import { TvInspector } from './TvInspector.tsx';
import { WallInspector } from './WallInspector.tsx';

export function Inspector() {
  const selection = useDenEditor().useDenEditorState(state => state.selection);
  const { items, walls } = useEditedDen();
  switch (selection?.kind) {
    case 'item': {
      const item = items[selection.index];
      // An index without a piece gives undefined, which React renders as nothing.
      return item && <ItemInspector item={item} index={selection.index} />;
    }
    case 'wall': {
      const wall = walls?.[selection.index];
      return wall && <WallInspector wall={wall} index={selection.index} />;
    }
    case 'tv':
      return <TvInspector />;
    case 'pendant':
      return <LampInspector />;
    default:
      return null;
  }
}
