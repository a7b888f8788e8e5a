import type { ReactNode } from 'react';
import type { DenItem } from '#contract/places/denLayout.ts';
import { useDenEditor, useEditedDen } from '../editing/editorContext.ts';
import { ItemInspector } from './ItemInspector.tsx';
import { LampInspector } from './LampInspector.tsx';
import { TvInspector } from './TvInspector.tsx';
import { WallInspector } from './WallInspector.tsx';

type InspectorProps = {
  renderItemExtras?(item: DenItem, replace: (item: DenItem) => void): ReactNode;
};

/** Shows the controls for whatever is selected on the plan. */
export function Inspector({ renderItemExtras }: InspectorProps) {
  const selection = useDenEditor().useDenEditorState(state => state.selection);
  const { items, walls } = useEditedDen();
  switch (selection?.kind) {
    case 'item': {
      const item = items[selection.index];
      return (
        item && <ItemInspector item={item} index={selection.index} renderItemExtras={renderItemExtras} />
      );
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
